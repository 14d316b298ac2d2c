#include "server/ServerFixture.h"
#include "support/HonestReport.h"

#include "server/Calendar.h"
#include "server/World.h"

using namespace test;

// A season from the sign-up to its rewards.
TEST_F(ServerTest, AGroupSeasonSignsUpFightsAndPays)
{
	constexpr int season = 920100003;
	auto run = start();
	Client mira(*run);
	enterKingdom(mira);
	auto &calendar = run->world().calendar();
	auto code = [&](const char *name, const Value &asked = {}) { return mira.ask(name, asked).userData.toInt(); };

	calendar.start(season);
	EXPECT_TRUE(mira.ask("groupPKSignUp").content["isRegister"].toBool());
	EXPECT_TRUE(mira.ask("groupPKInfo").content["members"].empty());
	calendar.nextStage(season);
	EXPECT_EQ(code("groupPKSignUp"), server::errorCode("GROUP_NO_SIGNUP"));
	Value members = mira.ask("groupPKInfo").content["members"];
	ASSERT_EQ(members.size(), 10u);
	Value rival = Value::table({{"uid", members.at(2)["uid"]}, {"index", 1}});
	EXPECT_EQ(code("groupPKFight", rival), server::errorCode("GROUP_NO_FIGHTS"));

	calendar.nextStage(season);
	Value begin = mira.ask("groupPKFight", rival).content["begin"];
	EXPECT_EQ(begin["defender"], members.at(2)["defenseParty"]);
	Value end = mira.ask("groupPKFightEnd", test::versusReport(*run->player("mira"), true)).content["groupPKInfo"];
	EXPECT_TRUE(end["isWin"].toBool());
	EXPECT_GE(end["score"].toInt(), 10);
	EXPECT_EQ(end["totalScore"], end["score"]);
	EXPECT_EQ(code("groupPKFight", rival), server::errorCode("WRONG_PARAMETER")) << "beaten already";
	EXPECT_EQ(mira.ask("groupPKReport").content["attack"].size(), 1u);

	int64_t before = run->player("mira")->count({3});
	calendar.nextStage(season);
	EXPECT_GT(run->player("mira")->count({3}), before);
	Value told = mira.ask("competitionShowInfo").content;
	EXPECT_TRUE(told["seasonReward"].empty()) << "the ladder goes on";
	EXPECT_FALSE(told["isNewSeason"].toBool());
}

TEST_F(ServerTest, EqualScoresAreRewardedInTheOrderThatTheGroupSees)
{
	constexpr int season = 920100003;
	auto run = start();
	Client mira(*run), lena(*run);
	enterKingdom(mira, "mira");
	enterKingdom(lena, "lena");
	auto &calendar = run->world().calendar();
	calendar.start(season);
	mira.ask("groupPKSignUp");
	lena.ask("groupPKSignUp");
	calendar.nextStage(season);
	calendar.nextStage(season);

	server::Player &first = *run->player("lena"), &second = *run->player("mira");
	ASSERT_GT(first.uid(), second.uid());
	first.state("groupPK").set("isChallenged", true);
	lena.ask("groupPKInfo"); // for a card that only tells his place
	EXPECT_TRUE(first.state("groupPK")["isChallenged"].toBool());
	lena.ask("groupPKInfo", Value::table({{"isSeen", true}}));
	EXPECT_FALSE(first.state("groupPK")["isChallenged"].toBool());

	int64_t before = first.count({3}) - second.count({3});
	calendar.nextStage(season);
	EXPECT_GT(first.count({3}) - second.count({3}), before);
}
