/*
 * Plays the monthly event: keys earned by tasks turn cards on a board, and a full board leads to a
 * larger one. The tests move the event on through the server's calendar and give or take keys
 * directly, then tap the client's screens. Keys are counted on the server, turned cards in the
 * client's controller, so the two sides check each other.
 */
#include "app/game/commonView/controls/commonTagNode.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityBoardCtrl.h"
#include "server/ActivityEnum.h"
#include "server/ResourceEnum.h"
#include "support/Game.h"

using namespace game;

namespace {

constexpr int month = ActivityEnum::VAMPIRE, monthButton = 62;

struct MonthsTest : test::Game {
	server::Player &player() { return *server().player("player"); }
	server::Calendar &calendar() { return server().world().calendar(); }
	static server::Item masks(int64_t count) { return {.type = ResourceTypeEnum::ITEM, .id = 243010002, .count = count}; }
	void loseKeys()
	{
		// Pays away exactly what he owns, so that later counts start from zero. The inner masks(1)
		// only names the item to be counted.
		player().pay({masks(player().count(masks(1)))});
		wait(1);
	}
	void enter()
	{
		tapSystem(monthButton);
		// A failed ASSERT leaves only this helper, not the test that called it.
		ASSERT_TRUE(waitFor("MonthlyVampireMainView"));
		wait(1);
	}
	void chooseTab(int tab)
	{
		actor().find("MonthlyVampireMainView/nodeTags")->as<commonTagNode>()->changeCurrentTag(tab);
		wait(0.5);
	}
	int turned()
	{
		int count = 0;
		// Counts in the data the client keeps, so it tells what the client believes and not what
		// the server has stored.
		for (const auto &square : ctrl<ActivityBoardCtrl>().getBoardData(month).squareDataList)
			count += square.state == BoardStateEnum::REWARDED;
		return count;
	}
	void seeReward()
	{
		ASSERT_TRUE(waitFor("GetItemViewNew"));
		wait(2);
		tapBeside();
		wait(1);
	}
};

} // namespace

TEST_F(MonthsTest, TasksBringKeysForCardsAndForTheChest)
{
	logIn();
	calendar().finish(month); // the last one; the day's present hasn't been taken, and comes by itself
	ASSERT_TRUE(waitFor("GetItemWithTextView"));
	wait(2);
	tapBeside();
	calendar().start(month);
	ASSERT_TRUE(waitFor("MonthlyVampireTipView")) << "it is announced";
	wait(1);
	tap("MonthlyVampireTipView/btnLook");
	ASSERT_TRUE(waitFor("MonthlyVampireMainView"));
	wait(1);
	EXPECT_TRUE(isShown("MonthlyVampireMainView/labEmpty")) << "it hasn't begun yet";
	calendar().nextStage(month);
	loseKeys();
	EXPECT_FALSE(isShown("MonthlyVampireMainView/labEmpty"));

	chooseTab(1);
	// The five victories are reported straight to the server, so no battle has to be played.
	player().happened({.what = server::DeedEnum::BATTLE_WON, .count = 5});
	wait(1);
	tap("MonthlyVampireMainView/btnReceive");
	wait(1);
	// loseKeys has left none, so this one can only come from the task.
	EXPECT_EQ(player().count(masks(1)), 1);
	EXPECT_FALSE(isShown("MonthlyVampireMainView/btnReceive")) << "the next task of the chain asks for more";

	chooseTab(0);
	tap("MonthlyVampireMainView/btnCard");
	wait(2);
	EXPECT_EQ(turned(), 1);
	tap("MonthlyVampireMainView/btnCard"); // without a key
	wait(2);
	EXPECT_EQ(turned(), 1);
	// Five for the cards still closed and six for the chest. One card is turned already, the loop
	// turns five more, the chest takes the rest, and the count ends at 0.
	player().give({masks(5 + 6)});
	wait(1);
	for (int i = 0; i < 5; i++) {
		tap("MonthlyVampireMainView/btnCard");
		wait(2);
	}
	seeReward(); // for the last card, and there is a larger board
	EXPECT_EQ(ctrl<ActivityBoardCtrl>().getBoardID(month), 2);
	tap("MonthlyVampireMainView/btnOpen");
	seeReward();
	EXPECT_EQ(player().count(masks(1)), 0);

	tap("MonthlyVampireMainView/btnPresents");
	ASSERT_TRUE(waitFor("ActivitySevendaysView"));
	wait(1);
	tap("ActivitySevendaysView/btnTake"); // he is here on the first day
	wait(2);
	EXPECT_FALSE(isShown("ActivitySevendaysView/btnTake"));
	// The event ends while its presents are open, so that screen must close by itself and the one
	// below must empty.
	calendar().finish(month);
	wait(1);
	EXPECT_FALSE(isShown("ActivitySevendaysView"));
	EXPECT_TRUE(isShown("MonthlyVampireMainView/labEmpty"));
}

TEST_F(MonthsTest, RefusedAndLostAnswersLeaveWhatTheServerKnows)
{
	logIn();
	loseKeys();
	player().give({masks(3)});
	enter();
	// The refusal meets a single request, so the second tap on the same card goes through.
	server().add({.request = "reqGetSquareReward", .error = "EVENT_OVER"});
	tap("MonthlyVampireMainView/btnCard");
	wait(2);
	EXPECT_EQ(turned(), 0);
	tap("MonthlyVampireMainView/btnCard"); // it can be tried again
	wait(2);
	EXPECT_EQ(turned(), 1);
	// The server turns the card but holds the answer for 60 seconds, and the link breaks long
	// before that. The client can learn of the card only by asking again after it has reconnected.
	server().add({.request = "reqGetSquareReward", .late = 60});
	tap("MonthlyVampireMainView/btnCard");
	wait(0.5);
	server().dropAfter(0);
	wait(10);
	EXPECT_EQ(turned(), 2) << "it was turned over all the same";
	// Of three keys the refused try cost none and the two turned cards one each.
	EXPECT_EQ(text("MonthlyVampireMainView/labKeys"), "1");
}
