#include "app/play/FieldSheet.h"

#include "app/common/ConfigManager.h"
#include "app/common/read/DuelRead.h"
#include "app/common/read/resourceRead.h"
#include "app/play/BattleActor.h"
#include "app/play/ContactSheet.h"
#include "engine/base/Log.h"
#include "engine/draw/Png.h"
#include "engine/window/Window.h"

#include <map>

namespace game {

namespace {

// By scene, the stage on which one sees most of it: its first wave has the most enemies.
std::map<int64_t, int> fullestStages()
{
	std::map<int64_t, std::pair<size_t, int>> fullest;
	for (const Value::Entry &stage : gConfig->getServerTable("battle_section").entries()) {
		const Value wave = stage.value["waves"].at(1);
		int64_t scene = gConfig->getServerConfig("field_state", wave["fieldID"], true)["scene"].toWhole();
		auto &known = fullest[scene];
		if (scene && wave["monsters"].size() > known.first)
			known = {wave["monsters"].size(), stage.key.toInt()};
	}
	std::map<int64_t, int> stages;
	for (auto &[scene, known] : fullest)
		if (known.second)
			stages[scene] = known.second;
	return stages;
}

std::map<int64_t, int> duels() // by scene
{
	std::map<int64_t, int> first;
	for (const Value::Entry &rival : gConfig->getServerTable("duel_rival").entries())
		first.emplace(rival.value["duelScene"].toWhole(), rival.key.toInt());
	return first;
}

} // namespace

std::string drawFieldSheet(Actor &actor, engine::Window &window, const std::string &file)
{
	constexpr std::pair<int, int> sizes[] = {{640, 1136}, {1024, 768}};
	ContactSheet sheet(window, 2, 5);
	BattleActor player(actor);
	auto take = [&](const std::string &name) {
		std::vector<engine::Pixels> taken;
		for (auto [width, height] : sizes) {
			window.setSize(width, height);
			actor.wait(0.3);
			taken.push_back(sheet.shrunk(window.picture()));
		}
		sheet.add(taken, name);
	};
	for (auto [scene, stage] : fullestStages()) {
		if (!player.begin(stage) || !player.waitForTurn())
			return "nobody can fight in " + std::to_string(stage);
		take(resourceRead::getSceneRes(scene) + "  " + std::to_string(stage));
	}
	for (auto [scene, duel] : duels()) {
		if (!player.duel(duel))
			return "nobody can fight " + std::to_string(duel);
		take(resourceRead::getSceneRes(scene) + "  duel " + std::to_string(duel));
	}
	log("picture " + file);
	return engine::savePng(file, sheet.picture(), false) ? "" : "cannot write " + file;
}

} // namespace game
