/*
 * Checks a reported fight by building its starting record anew and feeding the operations to a
 * fresh Battle. The first operation that can't be accepted ends the run with a fault that names
 * its place in the list; otherwise the outcome is read from the battle itself.
 */
#include "battle/BattleReplay.h"

#include "battle/BattleUnitUtils.h"

using engine::Value;

namespace battle {

static bool isPlayers(int opType)
{
	switch (opType) {
	case OpType::START_GAME:
	case OpType::SWAP_GEM:
	case OpType::USE_GEM:
	case OpType::USE_SKILL:
	case OpType::USE_ITEM:
	case OpType::REBIRTH: return true;
	default: return false;
	}
}

static Value recordOf(const BattleUnitUtils &units, const Fight &fight)
{
	// The clone lets the items be added without touching the kept Fight.
	Value team = fight.team.clone(), items = Value::list();
	for (auto [itemID, num] : fight.items)
		items.push(Value::table({{"itemID", itemID}, {"num", num}}));
	team.set("itemInfos", items);
	Value party = units.makewarPartyPackaging(team);
	return fight.defender ? units.makeVersus(party, units.makewarPartyPackaging(fight.defender), fight.randSeed, fight.setting)
						  : units.makeStage(fight.sectionID, party, fight.randSeed, fight.isMale, fight.setting);
}

FightResult playAgain(const std::shared_ptr<const BattleConfig> &config, const BattleUnitUtils &units, const Fight &fight,
					  const Value &operations)
{
	Value record = recordOf(units, fight);
	if (!record)
		return {.fault = "no stage " + std::to_string(fight.sectionID)};
	Battle battle(config, record);
	int revivals = 0, at = 0;
	for (const Value &operation : operations.items()) {
		int opType = operation["opType"].toInt();
		at++;
		auto fault = [&](const char *why) {
			return FightResult{.fault =
								   "operation " + std::to_string(at) + ", " + std::string(OpType::name(opType)) + ": " + why};
		};
		if (!isPlayers(opType))
			return fault("no player gives it");
		// Counted before it is compared: with rebirthTimes 1 the first revival passes, and the
		// second makes 2 > 1.
		if (opType == OpType::REBIRTH && ++revivals > fight.rebirthTimes)
			return fault("not paid for");
		// Just the roots of the last operation remain for the search for GAME_OVER below.
		battle.roots.clear();
		if (!battle.operate(opType, operation["opParam"]))
			return fault("refused");
	}
	if (battle.phase() == Battle::Phase::ready)
		return {.fault = "it has not begun"};
	// A fight left open is closed here, so that it too can tell its GAME_OVER.
	if (battle.phase() != Battle::Phase::over) {
		battle.roots.clear();
		battle.operate(OpType::OVER, {});
	}
	FightResult result{.isWon = battle.won()};
	for (const Value &root : battle.roots)
		if (root["actType"] == int(ActionEnum::GAME_OVER))
			result.figures = root["actParam"];
	return result;
}

} // namespace battle
