/*
 * Plays the training battles that are reached from the battle tab and checks that an exercise
 * counts when it is won and not when it is given up. From the list that open brings up, practise
 * starts one exercise and returns when the player is to move; the end of the battle leads back to
 * the list. The link to the server is also broken at awkward moments, and nothing won may be lost
 * by it.
 */
#include "app/game/gameFlow/GameServer.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/NoviceTrainCtrl.h"
#include "support/BattlePlayer.h"

using namespace game;

namespace {

struct NoviceTrainTest : test::Battle {
	void open()
	{
		logIn();
		tap("tabBattle/btnTab");
		wait(2);
		tap("nodeNoviceTrain");
		wait(1);
	}
	void practise(int exercise)
	{
		tap("row" + std::to_string(exercise) + "/btnPractise");
		ASSERT_TRUE(waitFor("BattleView"));
		ASSERT_TRUE(player().waitForTurn());
		wait(0.5);
	}
	bool isDone(int exercise) { return isShown("row" + std::to_string(exercise) + "/imgDone"); }
	// Needs the finger on the screen, so the tests assert that it is shown before they ask.
	engine::Point finger() { return actor().find("animationFinger")->toWorld({}); }
	int madeGems() // those that a move has left
	{
		int count = 0;
		for (int row = 1; row <= ClientGemBoard::numRow; row++)
			for (int col = 1; col <= ClientGemBoard::numCol; col++)
				if (auto gem = gems().gemBoard.getGemByRC(row, col))
					count += gem->isSpecial();
		return count;
	}
};

} // namespace

TEST_F(NoviceTrainTest, TheFingerLeadsToTheGemThatAnExerciseIsAbout)
{
	open();
	for (int exercise : {1, 2}) {
		practise(exercise);
		ASSERT_TRUE(isShown("animationFinger"));
		player().move(); // there is only one
		wait(0.5);
		ASSERT_TRUE(player().waitForTurn());
		wait(0.5);
		ASSERT_EQ(madeGems(), 1);
		ASSERT_TRUE(isShown("animationFinger"));
		actor().tap(finger());
		wait(0.5);
		EXPECT_FALSE(isShown("animationFinger")) << "it goes off";
		playUntil("NoviceTrainMainView");
		wait(1);
		EXPECT_TRUE(isDone(exercise));
	}
	EXPECT_FALSE(isDone(3));

	practise(3);
	EXPECT_TRUE(isShown("RestrainView"));
	tapBeside();
	wait(1);
	tap("Button_close");
	wait(0.5);
	tap("btnGiveUp");
	ASSERT_TRUE(waitFor("NoviceTrainMainView"));
	wait(1);
	EXPECT_FALSE(isDone(3)) << "given up";
}

TEST_F(NoviceTrainTest, AWonExerciseCountsThoughTheLinkBreaks)
{
	open();
	for (int trainID : {1, 2})
		ctrl<NoviceTrainCtrl>().reqDone(trainID);
	wait(1);
	server().dropAfter(0);
	ASSERT_TRUE(waitUntil([] { return !gGameServer->isServerLogined; }));
	// Reported while the link is down; within 12 s it has to be mended and the report made good.
	ctrl<NoviceTrainCtrl>().reqDone(3);
	wait(12);
	EXPECT_TRUE(isDone(3)) << "won while the link was being mended";
	practise(4);
	EXPECT_EQ(view().heroView->getCanPlaySkillHero()->index, 1);
	// Here the report itself is cut off. This has to be set up before the battle is won, as the
	// report goes out at its end.
	server().add({.request = "noviceTrainDone", .isCut = true});
	playUntil("NoviceTrainMainView");
	wait(12);
	EXPECT_TRUE(isDone(4));
	int64_t gold = server().player("player")->count({1});
	// Two taps without a wait between them: the reward must come once, 10000 and not 20000.
	tap("btnReward");
	tap("btnReward");
	ASSERT_TRUE(waitFor("GetItemViewNew"));
	tapBeside();
	wait(1);
	EXPECT_TRUE(isShown("NoviceTrainMainView"));
	EXPECT_EQ(server().player("player")->count({1}), gold + 10000);
	EXPECT_FALSE(ctrl<NoviceTrainCtrl>().hasReward());
}
