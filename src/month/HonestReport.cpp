/*
 * Builds the battle of an opened fight anew from its team, seed and setting, plays it out and
 * packs what came of it into the record that ends the fight. A thing to be used is put into the
 * party beforehand and used right after the start. Giving up plays the battle out too, but reports
 * it as lost.
 */
#include "month/HonestReport.h"

#include "battle/BattleAssistant.h"
#include "battle/BattleUnitUtils.h"
#include "engine/files/Json.h"
#include "server/replay.h"

namespace month {

using engine::Json, engine::Value;

Value honestReport(server::World &world, const battle::Fight &fight, bool givesUp, int itemID)
{
	battle::BattleUnitUtils units = server::battleUnits(world);
	Value party = fight.team.clone();
	if (itemID)
		party.set("itemInfos", Value::list({Value::table({{"itemID", itemID}, {"num", 2}})}));
	Value team = units.makewarPartyPackaging(party);
	battle::Battle battle(server::battleConfig(),
						  fight.defender
							  ? units.makeVersus(team, units.makewarPartyPackaging(fight.defender), fight.randSeed, fight.setting)
							  : units.makeStage(fight.sectionID, team, fight.randSeed, fight.isMale, fight.setting));
	if (itemID) {
		battle.operate(battle::OpType::START_GAME, {});
		battle.operate(battle::OpType::USE_ITEM, Value::table({{"itemID", itemID}}));
	}
	Value over;
	bool isWon =
		battle::BattleAssistant::playOut(battle, *server::battleConfig(), [&](const Value &root) { over = root["actParam"]; });
	Value operations = Json::toStored(over["commandList"]);
	// The index counts from 1, so this drops the last command: of 40, one stays.
	while (givesUp && operations.size() > 1)
		operations.remove(static_cast<int64_t>(operations.size()));
	return Value::table({{"resultTag", isWon && !givesUp ? 1 : 4},
						 {"totalDamage", over["recordData"]["attacker"]["totalDamage"]},
						 {"randSeed", fight.randSeed},
						 {"battleDuration", 120},
						 {"commandList", Json::encode(operations)}});
}

} // namespace month
