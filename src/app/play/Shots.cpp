#include "app/play/Shots.h"

#include "app/common/ui/UIMgr.h"
#include "app/play/Actor.h"
#include "engine/base/Log.h"
#include "engine/draw/Png.h"
#include "engine/files/Json.h"
#include "engine/window/Window.h"

#include <filesystem>

namespace game {

std::string takeShots(const Client::Options &options, engine::Window &window, const std::string &name, const std::string &with)
{
	auto arguments = engine::Json::decode(with.empty() ? "{}" : with);
	if (!arguments)
		return arguments.error;
	Client client(options);
	Actor actor(client);
	if (name != "QXLoginView") {
		if (!actor.waitFor("btnStart") || !actor.tap("btnStart") || !actor.waitFor("MainCityView"))
			return "the city does not come";
		actor.wait(0.5);
		if (name != "MainCityView" && !gUIMgr->showBox(name, arguments.value))
			return name + " does not open";
	}
	actor.wait(1);
	std::filesystem::create_directories("build/shots");
	std::string file = std::filesystem::absolute("build/shots/" + name + ".png").string();
	if (!engine::savePng(file, window.picture()))
		return "cannot write " + file;
	engine::log("picture " + file);
	return {};
}

} // namespace game
