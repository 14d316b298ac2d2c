#include "app/game/gameFlow/ctrl/ctrlModule/competition/competitionCtrl.h"
#include "support/BattlePlayer.h"
#include "support/OtherPlayer.h"

using engine::Value;

namespace {

// The ladder and the watchtower as a player meets them.
struct CompetitionPlayTest : test::Battle {
	void weakenRival() // who stands against the player brings one hero who can hardly fight
	{
		Value match = server().player("player")->state("competition")["match"];
		Value hero = match["defender"]["heroInfos"].at(1);
		hero.set("level", 1);
		hero.set("quality", 1);
		Value(match["defender"]).set("heroInfos", Value::list({hero}));
	}
	void fightOut()
	{
		ASSERT_TRUE(waitFor("BattleView", 20));
		player().playOn();
		ASSERT_TRUE(waitFor("CompetitionSettlementView", 60));
		wait(2);
	}
};

} // namespace

TEST_F(CompetitionPlayTest, FromTheHubToTheSettlementAndBack)
{
	logIn();
	tap("btnCompetition");
	wait(1);
	tap("btnCompetition");
	ASSERT_TRUE(waitFor("CompetitionTrophyMainView"));
	wait(1);
	server().add({.request = "competitionOpponent", .error = "LADDER_CLOSED", .times = 1});
	tap("btnMatch"); // refused: the search has ended all the same
	wait(1);
	tap("btnMatch");
	ASSERT_TRUE(waitFor("CompetitionMatchInfoView"));
	wait(1);
	std::string first = text("nodeOpponent/labPlayerName");
	tap("btnReplace");
	wait(2);
	EXPECT_NE(text("nodeOpponent/labPlayerName"), first);
	weakenRival();
	tap("btnChallenge");
	fightOut();
	EXPECT_EQ(text("txtCupNum").front(), '+');
	tap("btnConfirm");
	ASSERT_TRUE(waitFor("CompetitionTrophyMainView", 20));
	wait(1);
	EXPECT_EQ(text("labCurrent"), "1/5");
}
