#include "app/game/Client.h"
#include "app/play/BattleActor.h"
#include "bench/Bench.h"
#include "engine/base/Log.h"
#include "engine/draw/ListedFrame.h"
#include "engine/window/Window.h"

#include <filesystem>

using namespace game;

namespace {

// What the pictures of city and battle take on the densest screens. A client whose finer art has all come has as many pixels as
// this one, which draws all by itself: HDResMgr gives each file the size that the screen shows.
double textures()
{
	engine::setLogSink([](auto) {});
	std::string folder = std::filesystem::temp_directory_path() / ("kingdom-textures-" + std::to_string(getpid())) / "";
	int64_t most = 0;
	{
		engine::Window window({.title = "Kingdom", .width = 1280, .height = 2272, .offscreen = true});
		Client client({.writable = folder, .kingdom = "mira", .window = &window});
		auto play = [&](const char *until, int least) {
			for (int frame = 0; frame < least || !Actor(client).find(until); frame++) {
				client.settle();
				client.frame(1 / 30.0);
				window.draw();
				most = std::max(most, engine::textureBytes());
			}
		};
		play("btnStart", 30);
		Actor(client).tap("btnStart");
		play("MainCityView", 300);
		BattleActor player{Actor(client)};
		player.begin(902010001);
		player.waitForTurn();
		play("BattleView", 60);
	}
	std::filesystem::remove_all(folder);
	engine::setLogSink({});
	return double(most) / 1024 / 1024;
}

} // namespace

BENCH("textures of city and battle with all finer art, megabytes", 300)
{
	return textures();
}
