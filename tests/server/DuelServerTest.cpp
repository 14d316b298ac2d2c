/*
 * Plays one rival through on a running server, in a fixed order that each step depends on: a hero
 * strikes, is refused a second blow, is revived at a price, and the rest of the fight is skipped
 * to the rival's fall. Then the clock moves on a day and another rival must stand there.
 */
#include "server/ResourceEnum.h"
#include "server/ServerFixture.h"

using namespace test;

TEST_F(ServerTest, HeroesStrikeARivalUntilHeFalls)
{
	auto run = start();
	Client mira(*run);
	enterKingdom(mira);
	Value sync;
	// Each match overwrites sync, so the latest duelSync counts; if none came, the old one stays.
	auto hear = [&] {
		for (auto &one : mira.all)
			if (one.name == "duelSync")
				sync = one.content;
	};
	constexpr int64_t partner = 860100002;
	run->player("mira")->give({{.type = server::ResourceTypeEnum::PARTNER, .id = partner, .count = 1}});
	mira.names();
	hear();
	for (const Value &one : sync["partners"].items())
		EXPECT_TRUE(one["isUnlock"].toBool() || one["partnerID"] != partner) << "she strengthens heroes at once";
	int64_t duelID = sync["dailyDuelID"].toWhole(), first = sync["strengths"].at(1)["heroID"].toWhole();
	ASSERT_GT(duelID, 0);
	auto blow = [&](int64_t heroID) { return mira.ask("duelBattle", Value::table({{"duelID", duelID}, {"heroID", heroID}})); };
	int64_t before = run->world().table("duel_rival")[duelID]["duelPower"].at(1).toWhole();
	Value hit = blow(first).content;
	// The subtraction is checked only while powerIdx is still 1; beyond that, leftPower isn't
	// compared with the first power.
	EXPECT_TRUE(hit["powerIdx"].toInt() > 1 || hit["leftPower"].toWhole() == before - sync["strengths"].at(1)["power"].toWhole());
	EXPECT_EQ(blow(first).userData.toInt(), server::errorCode("DUEL_HERO_USED"));
	Value revive = Value::table({{"duelID", duelID}, {"heroID", first}});
	int64_t crystals = run->player("mira")->count({3});
	EXPECT_EQ(mira.ask("duelRevive", revive).userData.toInt(), 0);
	EXPECT_LT(run->player("mira")->count({3}), crystals);

	Value end = mira.ask("duelSkip", Value::table({{"duelID", duelID}})).content;
	EXPECT_EQ(end["leftPower"].toInt(), 0) << "the rival of the day can be beaten";
	EXPECT_FALSE(end["duelReward"].empty());
	EXPECT_EQ(blow(first).userData.toInt(), server::errorCode("WRONG_PARAMETER")) << "he has fallen";
	EXPECT_EQ(mira.ask("duelSkip", Value::table({{"duelID", 10001}})).userData.toInt(), server::errorCode("WRONG_PARAMETER"))
		<< "he waits on another day";
	now += 86400;
	run->poll();
	mira.names();
	hear();
	EXPECT_NE(sync["dailyDuelID"], duelID) << "a new day, a new rival";
	// blow holds duelID by reference, so this assignment turns it to the new rival.
	duelID = sync["dailyDuelID"].toWhole();
	EXPECT_EQ(blow(first).userData.toInt(), 0);
}
