/*
 * Checks that a batch of battles gives the same figures on one core, on eight and when the battles
 * are played singly, that it can report single battles and be abandoned, and that plans and empty
 * teams work. In the fixture, party() makes a team from the tables, trial() sets two of them
 * against each other, and plan() decodes priorities from JSON.
 */
#include "battle/BattleBatch.h"

#include <gtest/gtest.h>

#include "battle/BattleAssistant.h"
#include "battle/BattleTables.h"
#include "battle/BattleUnitUtils.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"

using namespace battle;
using engine::Json, engine::Value;

namespace {

struct BattleBatchTest : testing::Test {
	engine::FileUtils files;
	// Must stay before units and config, which are built from it, as members are initialised in
	// the order of their declaration.
	Value tables = readBattleTables();
	BattleUnitUtils units{tables};
	std::shared_ptr<const BattleConfig> config = std::make_shared<const BattleConfig>(tables);

	Value party(int level) const
	{
		Value heroes = Value::list();
		for (auto [id, row] : tables["hero_template"].entries())
			if (heroes.size() < 5)
				heroes.push(Value::table({{"posID", heroes.size() + 1}, {"heroID", id}, {"level", level}}));
		return units.makewarPartyPackaging(Value::table({{"heroInfos", heroes}}));
	}
	Value trial() const { return makeTrial(units, party(20), party(20)); }
	AssistantPlan plan(const char *gems, const char *heroes = "[]") const
	{
		return AssistantPlan::of(Json::decode(gems).value, Json::decode(heroes).value);
	}
};

} // namespace

TEST_F(BattleBatchTest, OneCoreAndManyComeToTheSameAsTheBattlesOneByOne)
{
	constexpr int times = 24;
	Value record = trial();
	std::string one = Json::encode(BattleBatch(config, {.record = record, .times = times, .cores = 1}).figures().record());
	std::string many = Json::encode(BattleBatch(config, {.record = record, .times = times, .cores = 8}).figures().record());
	EXPECT_EQ(one, many);
	int won = 0, rounds = 0;
	int64_t dealt = 0, bursts = 0;
	// The batch counts its seeds from 1 as well, so this loop replays the same 24 battles. The
	// record is altered only now that both batches have given their figures.
	for (int seed = 1; seed <= times; seed++) {
		record.set("randSeed", seed);
		Battle battle(config, record);
		won += BattleAssistant::playOut(battle, *config);
		rounds += battle.stats().totalRound;
		bursts += battle.stats().eliminateTotalNum;
		for (const Unit &hero : battle.heroes())
			dealt += hero.record.damage;
	}
	Value told = Json::decode(many).value;
	EXPECT_EQ(told["battleTimes"], times);
	EXPECT_EQ(told["winTimes"], won);
	EXPECT_DOUBLE_EQ(told["averageRound"].toReal(), double(rounds) / times);
	int64_t heroes = 0, gems = 0;
	for (const Value &hero : told["attackerHeroData"].items())
		heroes += hero["damage"].toWhole();
	for (const Value &column : told["colDataMap"].items())
		gems += column["eliminateNum"].toWhole();
	EXPECT_EQ(heroes, dealt);
	EXPECT_EQ(gems, bursts);
}

TEST_F(BattleBatchTest, TellsTheFirstBattlesAndStopsWhenNobodyWaits)
{
	// Battles are numbered from 1, so place 0 stays unused. The counts are atomic because tell may
	// run on the batch's threads.
	std::atomic<int> ends[3] = {};
	BattleBatch batch(config, {.record = trial(), .times = 6, .told = 2, .tell = [&](int number, const Value &root) {
								   ends[number] += root["actType"] == int(ActionEnum::GAME_OVER);
							   }});
	batch.figures();
	EXPECT_EQ(ends[1], 1);
	EXPECT_EQ(ends[2], 1);
	// The temporary is destroyed at the end of this statement without being asked for figures, so
	// its destructor has to break off the remaining battles.
	BattleBatch(config, {.record = trial(), .times = 1'000'000}); // would take hours
}

TEST_F(BattleBatchTest, PrioritiesDecideAndTeamsMayBeEmpty)
{
	auto opens = [&](const char *gems) {
		Battle battle(config, trial());
		battle.operate(OpType::START_GAME, {});
		return BattleAssistant::nextOperation(battle, *config, plan(gems))["opParam"]["curGem"];
	};
	// An empty order of types decides nothing and must leave the choice as it is without a plan.
	EXPECT_EQ(opens(R"({"typeOrder": []})"), opens("{}"));
	auto left = opens(R"({"typeOrder": [4], "arrayDirection": [1, 2]})"),
		 right = opens(R"({"typeOrder": [4], "arrayDirection": [4]})");
	EXPECT_LT(left["col"].toInt(), right["col"].toInt());

	// Entries go by the hero's place, so this single one speaks for the first hero only.
	const char *weakest = R"([{"AILogic": {"typeOrder": [1], "targetAttr": [1]}}])";
	Battle battle(config, trial());
	battle.operate(OpType::START_GAME, {});
	const Unit *target = plan("{}", weakest).targetOf(battle.heroes().front(), battle);
	ASSERT_TRUE(target);
	for (const Unit &enemy : battle.enemies())
		EXPECT_LE(target->health(), enemy.health());
	EXPECT_FALSE(plan("{}", weakest).targetOf(battle.heroes().back(), battle)); // nothing is said of him

	// One wave with nobody in it: such a team loses both battles, whether it attacks or defends.
	Value nobody = Value::table({{"teamConfig", Value::list({Value::list()})}});
	auto figures = [&](const Value &own, const Value &other) {
		return BattleBatch(config, {.record = makeTrial(units, own, other), .times = 2}).figures();
	};
	EXPECT_EQ(figures(nobody, party(20)).won, 0);
	EXPECT_EQ(figures(party(20), nobody).won, 2);
}
