/*
 * Fights a reported battle again on the server and corrects the report by what comes out.
 * fightOf() puts together all that the outcome hangs on: the team from the player's own records,
 * the defender, the seed and the number of the battle rules. checkedReport() reads such a fight
 * from the open battle, plays the reported operations through it and replaces the client's figures
 * with its own. An empty value from it means that the report is refused.
 */
#include "server/replay.h"

#include "battle/BattleTables.h"
#include "battle/BattleUnitUtils.h"
#include "engine/base/Log.h"
#include "engine/files/Json.h"
#include "engine/files/StoredText.h"
#include "server/BattleEnum.h"
#include "server/ResourceEnum.h"
#include "server/bag.h"
#include "server/carryLimit.h"

#include <algorithm>
#include <map>

namespace server {

using engine::Json;

namespace {

constexpr int64_t quickestRound = 1;         // seconds, at the highest speed
constexpr int64_t highestSpeed = 3;          // "duration" tells the time as if nobody had raised it
constexpr size_t longestReport = 256 * 1024; // bytes, many times an honest one's

// One of the player's own, or one whom the fight's rules lend for that place.
Value heroAt(Player &player, const Value &limit, const Value &place)
{
	int heroID = place["heroID"].toInt();
	Value record;
	// The lent hero comes first, even if the player owns the same one; then the lent level and the
	// template's quality count, not his own.
	if (limit["heroSlots"].at(place["posID"].toWhole()) == heroID)
		record = Value::table({{"heroID", heroID},
							   {"level", limit["lentLevel"].toInt(1)},
							   {"quality", player.world().table("hero_template")[heroID]["quality"].toInt(1)}});
	else if (const Hero *own = player.lord().hero(heroID))
		record = engine::toRecord(*own);
	// A hero neither lent nor owned leaves the record empty, and fightOf() leaves him out.
	if (record)
		record.set("posID", place["posID"]);
	return record;
}

// What the player has moved. Rounds say one more when the last has begun and a skill ends the battle in it.
int movesIn(const Value &operations)
{
	int moves = 0;
	for (const Value &operation : operations.items())
		moves += operation["opType"] == int(battle::OpType::SWAP_GEM) || operation["opType"] == int(battle::OpType::USE_GEM);
	return moves;
}

// Things whose use never reached the server: they are still in the bag.
std::vector<Item> unpaidItems(Player &player, battle::Fight &fight, const Value &operations)
{
	// Compares the uses in the operations with those the fight knows of. If 3 are used and the
	// fight has 2, one more is unpaid; it must be in the bag, and all 3 must be within the carry
	// limit.
	std::map<int, int> used;
	for (const Value &operation : operations.items())
		if (operation["opType"] == int(battle::OpType::USE_ITEM))
			used[operation["opParam"]["itemID"].toInt()]++;
	std::vector<Item> unpaid;
	for (auto [itemID, count] : used) {
		Item more{.type = ResourceTypeEnum::ITEM, .id = itemID, .count = count - fight.items[itemID]};
		if (more.count <= 0 || !isBattleItem(player.world(), itemID) || player.count(more) < more.count ||
			count > carryLimit(player.world().table("item_base")[itemID]))
			continue;
		unpaid.push_back(more);
		// The fight is raised to the full number here, so this has to run before the battle is
		// played again.
		fight.items[itemID] = count;
	}
	return unpaid;
}

} // namespace

std::shared_ptr<const battle::BattleConfig> battleConfig()
{
	// The tables are read at the first call, and all later calls share that one config.
	static const auto config = std::make_shared<const battle::BattleConfig>(battle::readBattleTables());
	return config;
}

battle::BattleUnitUtils battleUnits(World &world)
{
	// Unlike the config, this is made anew at each call, from the tables of the given world.
	return battle::BattleUnitUtils(battle::readBattleTables([&](const char *name) { return world.table(name); }));
}

battle::Fight fightOf(Player &player, const Value &asked, const Value &begin)
{
	World &world = player.world();
	const Value &limit = world.table("array_limit")[world.table("battle_section")[asked["sectionID"]]["arrayLimitID"]];
	Value heroes = Value::list(), troops = Value::list();
	for (const Value &place : asked["party"]["heroInfos"].items())
		if (Value hero = heroAt(player, limit, place))
			heroes.push(hero);
	for (const Value &place : asked["party"]["troopInfos"].items())
		for (const Value &troop : player.state("guardSync")["troops"].items())
			if (troop["uniqueID"] == place["troopUID"])
				troops.push(
					Value::table({{"posID", place["posID"]}, {"troopsID", troop["troopsID"]}, {"level", troop["level"]}}));
	return {.team = Value::table({{"heroInfos", heroes}, {"troopInfos", troops}}),
			.defender = begin["defender"].clone(),
			.setting = begin.clone(),
			.sectionID = begin["sectionID"].toInt(asked["sectionID"].toInt()),
			.randSeed = begin["randSeed"].toWhole(),
			.isMale = player.lord().sex == 1,
			.rules = battle::Battle::rules()};
}

Value checkedReport(Player &player, const Value &open, const Value &btResult)
{
	Value asTold = btResult ? btResult : Value::table(); // of a fight that began before an update
	if (!open["fight"])
		return asTold;
	// Measured before decoding, so that an overlong list costs no parsing.
	if (btResult["commandList"].text().size() > longestReport) {
		engine::reportTrouble("server: a battle that is too long to be fought");
		return {};
	}
	auto fight = engine::fromRecord<battle::Fight>(open["fight"]);
	Value operations = Json::fromStored(Json::decode(btResult["commandList"].toText()).value);
	// Worked out now but paid later: a battle that turns out to be impossible takes nothing from
	// the bag.
	std::vector<Item> unpaid = unpaidItems(player, fight, operations);
	// Other rules could lead the same operations to another end, so the report stands as told. The
	// items used are still paid.
	if (fight.rules != battle::Battle::rules()) {
		player.pay(unpaid);
		return asTold;
	}
	battle::FightResult result = battle::playAgain(battleConfig(), battleUnits(player.world()), fight, operations);
	if (!result.fault.empty()) {
		engine::reportTrouble("server: a battle that nobody can have fought: " + result.fault);
		return {};
	}
	player.pay(unpaid);
	// Fields that aren't set below stay as the client told them.
	Value report = btResult.clone();
	auto json = [&](const char *name) { report.set(name, engine::storedText(result.figures[name])); };
	for (const char *name : {"killData", "bigData", "defLeftHp", "spGemData"})
		json(name);
	// Changed only when the two disagree about victory. A lost battle with a tag other than WIN
	// keeps that tag.
	if (result.isWon != (btResult["resultTag"] == int(BattleResultEnum::WIN)))
		report.set("resultTag", result.isWon ? int(BattleResultEnum::WIN) : int(BattleResultEnum::FAIL));
	report.set("totalDamage", result.totalDamage());
	report.set("totalRound", result.totalRound());
	report.set("moves", movesIn(operations));
	report.set("randomTimes", result.figures["randomTimes"]);
	report.set("heroDeadList", result.figures["recordData"]["attacker"]["deadList"]);
	report.set("rebirthTimes", result.figures["bigData"]["rebirthTimes"]);
	// Each round takes at least a second, and no battle outlasts the time since it began. After 4
	// rounds and 10 seconds, "duration" may be 4 to 30 and "battleDuration" 4 to 10.
	int64_t shortest = result.totalRound() * quickestRound, seconds = player.now() - open["begunAt"].toWhole();
	for (auto [name, longest] : {std::pair("duration", highestSpeed * seconds), std::pair("battleDuration", seconds)})
		report.set(name, std::clamp(btResult[name].toWhole(), shortest, std::max(shortest, longest)));
	return report;
}

} // namespace server
