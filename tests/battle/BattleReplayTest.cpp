/*
 * Plays whole fights with moves proposed by BattleAssistant, then has playAgain repeat them from
 * the recorded commands and expects the same winner and figures. fight returns the closing report
 * with its commandList, and again takes that list together with the Fight that sets the terms. The
 * second test alters the terms or the commands after an honest fight and expects a fault each
 * time.
 */
#include "battle/BattleReplay.h"

#include <gtest/gtest.h>

#include "battle/BattleAssistant.h"
#include "battle/BattleTables.h"
#include "battle/BattleUnitUtils.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"

using namespace battle;
using engine::Json, engine::Value;

namespace {

// Members are initialised in the order they stand in, and units and config are both built from
// tables, so tables has to stay ahead of them.
struct BattleReplayTest : testing::Test {
	static constexpr int scroll = 222010008; // lets a hero cast
	engine::FileUtils files;
	Value tables = readBattleTables();
	BattleUnitUtils units{tables};
	std::shared_ptr<const BattleConfig> config = std::make_shared<const BattleConfig>(tables);

	static Value party(int level)
	{
		Value heroes = Value::list();
		for (int heroID : {200100001, 200100002, 200100005})
			heroes.push(Value::table({{"posID", heroes.size() + 1}, {"heroID", heroID}, {"level", level}}));
		return Value::table({{"heroInfos", heroes}});
	}
	static Value operation(int opType, const Value &param = Value::table())
	{
		return Value::table({{"opType", opType}, {"opParam", param}});
	}

	// Fights as a player does, who uses a thing in his first round and has his heroes revived as often as he may. Gives what the
	// client reports.
	Value fight(const Fight &fight, size_t givesUpAfter = 1000) const
	{
		// A clone, so that the items he carries don't get into fight.team, which the replay
		// receives later.
		Value team = fight.team.clone();
		team.set("itemInfos",
				 Value::list({Value::table({{"itemID", scroll}, {"num", 3}})})); // what he has with him; fewer are used
		Value side = units.makewarPartyPackaging(team);
		// With a defender it is a versus fight; without one it is the stage of sectionID, and only
		// there isMale is passed on.
		Battle battle(config,
					  fight.defender
						  ? units.makeVersus(side, units.makewarPartyPackaging(fight.defender), fight.randSeed, fight.setting)
						  : units.makeStage(fight.sectionID, side, fight.randSeed, fight.isMale, fight.setting));
		battle.operate(OpType::START_GAME, {});
		// The first use goes to hero 1, the next to hero 2, so a count must not exceed the size of
		// the party.
		for (auto [itemID, count] : fight.items)
			for (int i = 0; i < count; i++)
				EXPECT_TRUE(battle.operate(
					OpType::USE_ITEM,
					Value::table({{"itemID", itemID}, {"target", Value::table({{"uniqueID", i + 1}, {"targetParam", 2}})}})));
		int revivals = 0;
		for (size_t moves = 0; battle.phase() != Battle::Phase::over; moves++) {
			Value next = BattleAssistant::nextOperation(battle, *config);
			// Giving up goes before a revival: with 4, four moves are made and the fifth pass
			// flees.
			if (moves == givesUpAfter)
				next = operation(OpType::FLEE);
			else if (battle.phase() == Battle::Phase::fallen && revivals < fight.rebirthTimes)
				revivals++, next = operation(OpType::REBIRTH);
			battle.operate(next["opType"].toInt(), next["opParam"]);
		}
		return battle.roots.back()["actParam"];
	}
	FightResult again(const Fight &fight, const Value &operations) const { return playAgain(config, units, fight, operations); }
};

} // namespace

TEST_F(BattleReplayTest, EveryKindOfFightComesOutAsItWasPlayed)
{
	Fight stage{.team = party(12), .sectionID = 902010005, .randSeed = 5}, withHelp = stage, versus = stage, wounded = stage,
																		   titan = stage;
	withHelp.team = party(3), withHelp.rebirthTimes = 2, withHelp.items = {{scroll, 2}};
	versus.defender = party(10), versus.setting = Value::table({{"roundLimit", 30}});
	wounded.sectionID = 904000011, wounded.setting = Value::table({{"leftHp", Value::list({900})}, {"strength", 8000}});
	titan.sectionID = 905000001, titan.isMale = false,
	titan.setting = Value::table({{"heroCorrection", 13000}, {"titanCorrection", 9000}});
	for (const Fight &fight : {stage, withHelp, versus, wounded, titan})
		for (size_t givesUpAfter : {size_t(4), size_t(1000)}) {
			Value told = this->fight(fight, givesUpAfter);
			Value sent =
				Json::fromStored(Json::decode(Json::encode(Json::toStored(told["commandList"]))).value); // as the wire has it
			// The fight goes through its record form and back as well, so a term lost on the way
			// can show up as a difference.
			FightResult result = again(engine::fromRecord<Fight>(engine::toRecord(fight)), sent);
			EXPECT_EQ(result.fault, "");
			EXPECT_EQ(result.isWon, told["winnerSide"] == "attacker");
			for (const char *field : {"randomTimes", "recordData", "bigData", "killData", "defLeftHp", "spGemData"})
				EXPECT_EQ(result.figures[field], told[field]) << field;
		}
}

TEST_F(BattleReplayTest, WhatNobodyCanHaveDoneIsNoticed)
{
	Fight paid{.team = party(3),
			   .setting = Value::table({{"strength", 50000}}), // they fall
			   .sectionID = 902010005,
			   .randSeed = 5,
			   .rebirthTimes = 1,
			   .items = {{scroll, 1}}};
	Fight unpaid = paid, other = paid;
	Value operations = fight(paid)["commandList"];
	// The unchanged fight has to pass first; only then does a fault below come from what was
	// changed.
	ASSERT_EQ(again(paid, operations).fault, "");

	unpaid.rebirthTimes = 0;
	EXPECT_NE(again(unpaid, operations).fault.find("REBIRTH: not paid for"), std::string::npos);
	// Starts from paid again, or the missing revival would still be among the changes.
	unpaid = paid, unpaid.items.clear();
	EXPECT_NE(again(unpaid, operations).fault.find("USE_ITEM: refused"), std::string::npos);
	other.randSeed = 6; // another board
	EXPECT_NE(again(other, operations).fault, "");
	Value stronger = operations.clone();
	// Battle::operate obeys this kind of operation, so the replay has to turn it down by itself.
	stronger.insert(
		2, operation(OpType::GM_PROP_CHANGE,
					 Value::table({{"battleSide", "attacker"}, {"index", 1}, {"attrKey", "attack"}, {"attrValue", 99999}})));
	EXPECT_NE(again(paid, stronger).fault.find("no player gives it"), std::string::npos);
	// No commands at all, and a text in place of the list, must both come back as a fault.
	EXPECT_NE(again(paid, {}).fault, "");
	EXPECT_NE(again(paid, Value("junk")).fault, "");
}
