#include "server/ServerFixture.h"

using namespace test;

TEST_F(ServerTest, TheLineGameKeepsScoresAndRewardsOnce)
{
	auto run = start();
	Client client(*run);
	enterKingdom(client);
	int64_t crystals = run->player("mira")->count({3});
	auto report = [&](int sectionID, int score, bool isWin = true) {
		Value told = Value::table({{"sectionID", sectionID}, {"score", score}, {"isWin", isWin}, {"playTimes", 1}});
		auto answer = client.ask("miniGameDogPass", told);
		return std::pair(answer.userData.toInt(), answer.content);
	};
	EXPECT_EQ(report(2, 120).first, server::errorCode("MINIGAME_NOT_OPEN"));
	EXPECT_EQ(report(99, 120).first, server::errorCode("WRONG_PARAMETER"));
	EXPECT_EQ(report(1, 0, false).first, 0);
	EXPECT_EQ(report(1, 99).first, server::errorCode("WRONG_PARAMETER")) << "less than a victory brings";
	EXPECT_EQ(report(1, 1000).first, server::errorCode("WRONG_PARAMETER")) << "more than anybody can reach";
	EXPECT_EQ(report(1, 150).second["reward"].size(), 2u);
	EXPECT_EQ(run->player("mira")->count({3}), crystals + 10);
	Value again = report(1, 130).second;
	EXPECT_EQ(again["score"].toInt(), 150);
	EXPECT_EQ(again["reward"].size(), 0u);
	EXPECT_EQ(run->player("mira")->count({3}), crystals + 10);
	EXPECT_EQ(report(2, 120).first, 0);
}
