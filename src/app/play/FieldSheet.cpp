/*
 * Gathers from the tables which scenes are fought on, starts a battle on each, and photographs it
 * in two window sizes for one ContactSheet. Stages come first, then one duel for each scene that
 * duels use; both lists are maps by scene, so the order stays the same from run to run. The file
 * is written only at the end, so a battle that can't be started leaves no picture.
 */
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
#include <set>

namespace game {

namespace {

constexpr std::pair<int, const char *> modes[] = { // by the first digits of their stages
	{902, "campaign"}, {903, "campaign"}, {904, "raid boss"}, {905, "titan"},
	{912, "dungeon"},  {913, "season"},   {914, "challenge"}, {915, "adventure"}};

struct Field {
	int stage = 0; // where one sees most of it: its first wave has the most enemies
	size_t enemies = 0;
	std::set<std::string> modes;
};

// Gives 0 when there is no scene, and fields() skips such stages.
int64_t sceneOf(const Value &fieldID)
{
	return gConfig->getServerConfig("field_state", fieldID, true)["scene"].toWhole();
}

std::map<int64_t, Field> fields() // by scene
{
	std::map<int64_t, Field> all;
	for (const Value::Entry &stage : gConfig->getServerTable("battle_section").entries()) {
		const Value wave = stage.value["waves"].at(1);
		int64_t scene = sceneOf(wave["fieldID"]);
		if (!scene)
			continue;
		Field &field = all[scene];
		// The first three digits of a nine-digit stage tell its mode: 902001003 / 1000000 is 902,
		// "campaign". A stage with other digits adds no mode but can still be the fullest.
		for (auto [digits, name] : modes)
			if (stage.key.toInt() / 1000000 == digits)
				field.modes.insert(name);
		// Only a larger wave replaces the one found, so of equally full stages the first stays.
		if (wave["monsters"].size() > field.enemies) {
			field.enemies = wave["monsters"].size();
			field.stage = stage.key.toInt();
		}
	}
	// The ladder has no stage of its own to start here, so it only adds its name to scenes that
	// some stage has already brought.
	for (const Value &fieldID : gConfig->getServerConfig("competition_variable", 1, true)["battleField"].items())
		if (auto found = all.find(sceneOf(fieldID)); found != all.end())
			found->second.modes.insert("ladder");
	return all;
}

std::map<int64_t, int> duels() // by scene
{
	std::map<int64_t, int> first;
	// emplace leaves an entry that is there alone: the first rival met on a scene stands for it.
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
			// The screen needs a moment to lay itself out anew before it is read. The window keeps
			// the last size, so the next battle starts in the wide one.
			window.setSize(width, height);
			actor.wait(0.3);
			taken.push_back(sheet.shrunk(window.picture()));
		}
		// Halved, 640x1136 and 1024x768 become 320x568 and 512x384, which makes each tile 832 wide
		// and 40 + 568 high. All are equal, as the sheet's grid needs.
		sheet.add(taken, name);
	};
	for (auto &[scene, field] : fields()) {
		// Waiting for the turn lets the enemies take their places before the picture. A duel needs
		// no such wait, as duel() waits by itself.
		if (!player.begin(field.stage) || !player.waitForTurn())
			return "nobody can fight in " + std::to_string(field.stage);
		std::string name = resourceRead::getSceneRes(scene) + " " + std::to_string(field.stage);
		for (const std::string &mode : field.modes)
			name += ", " + mode;
		take(name);
	}
	for (auto [scene, duel] : duels()) {
		if (!player.duel(duel))
			return "nobody can fight " + std::to_string(duel);
		take(resourceRead::getSceneRes(scene) + " duel " + std::to_string(duel));
	}
	log("picture " + file);
	return engine::savePng(file, sheet.picture(), false) ? "" : "cannot write " + file;
}

} // namespace game
