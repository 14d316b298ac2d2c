/*
 * Plays a small client offscreen against a file host in the same process and reports the highest
 * texture memory seen after a drawn frame. The packages are made first and the small one is laid
 * out as an installed update, since the client is built on top of them. One loop then serves host,
 * client and window in turn, from the login screen to the city, through the downloads and into a
 * battle. The peak is kept across these stages, so it tells what city and battle hold together at
 * worst.
 */
#include "app/game/Client.h"
#include "app/game/gameFlow/update/GameHDRes.h"
#include "app/play/BattleActor.h"
#include "app/play/Packages.h"
#include "bench/Bench.h"
#include "engine/base/Log.h"
#include "engine/draw/textureFacts.h"
#include "engine/files/FileUtils.h"
#include "engine/window/Window.h"
#include "server/FileHost.h"

#include <unistd.h>

#include <filesystem>

using namespace game;
namespace fs = std::filesystem;

namespace {

// The most that the pictures of city and battle take on the densest screens, in a small client to which all finer art comes while
// it plays.
double textures()
{
	engine::setLogSink([](auto) {});
	fs::path folder = fs::temp_directory_path() / ("kingdom-textures-" + std::to_string(getpid())), own = folder / "own" / "";
	int64_t most = 0;
	{
		// Window, host and client go in reverse order at the end of this block, so the client is
		// gone before the window it draws to, and all three before the folder is removed.
		engine::Window window({.title = "Kingdom", .width = 1280, .height = 2272, .offscreen = true});
		Client::Options options{.writable = own, .kingdom = "mira", .window = &window};
		server::FileHost host(folder / "packages/host");
		if (std::string problem = makePackages(options, folder / "packages", host.port()); !problem.empty())
			throw std::runtime_error(problem);
		fs::create_directories(own / "updatePackage");
		fs::copy(folder / "packages/client", own / "updatePackage/res", fs::copy_options::recursive);
		fs::copy(folder / "packages/client/hdpackage.json", own / "updatePackage/hdpackage.json");

		Client client(options);
		auto play = [&](const char *until, int least) {
			// Runs at least the given number of frames, then on until the name is found. Downloads
			// move only in here, because the host answers only when polled.
			for (int frame = 0; frame < least || !Actor(client).find(until); frame++) {
				host.poll();
				client.settle();
				client.frame(1 / 30.0);
				window.draw();
				most = std::max(most, engine::textureBytes());
			}
		};
		play("btnStart", 30);
		Actor(client).tap("btnStart");
		play("MainCityView", 300);
		auto isHere = [](HDModule *module) {
			return module->autoDownload != 1 || gGameHDRes->isModuleDownloaded(module->module);
		};
		for (int frames = 0; frames < 100; frames++) {
			HDModules all = gGameHDRes->getDownJobAllModuleList();
			// An empty list would pass the check below at once and end the wait with nothing
			// downloaded.
			if (all.empty())
				throw std::runtime_error("the small client has no list");
			if (std::all_of(all.begin(), all.end(), isHere))
				break;
			play("MainCityView", 60);
		}
		BattleActor player{Actor(client)};
		player.begin(902010001);
		player.waitForTurn();
		play("BattleView", 60);
	}
	fs::remove_all(folder);
	engine::setLogSink({});
	return double(most) / 1024 / 1024;
}

} // namespace

BENCH("textures of city and battle with all finer art, megabytes", 150)
{
	return textures();
}
