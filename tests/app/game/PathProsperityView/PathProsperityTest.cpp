/*
 * Plays through a season's pass on its screen and compares what the player sees with what the
 * server holds. Experience and battles won are put straight on the server's player, while quests,
 * rewards and purchases go through taps; the results are read back from labels and from the state
 * under prosperSync. enter() has to come first, as it logs in and opens the screen the later taps
 * expect.
 */
#include "app/common/ui/UIMgr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/tasks/PathProperityCtrl.h"
#include "engine/node/Director.h"
#include "engine/node/Touch.h"
#include "support/Game.h"

using namespace game;

namespace {

struct PathProsperityTest : test::Game {
	server::Player &player() { return *server().player("player"); }
	Value path() { return player().state("prosperSync"); }
	int64_t count(int type) { return player().count({.type = type}); }
	void earn(int64_t experience) { player().give({{.type = 16, .count = experience}}); }
	void enter()
	{
		logIn();
		tapSystem(5301);
		wait(1);
	}
	static constexpr int gold = 1, crystals = 3;
};

} // namespace

TEST_F(PathProsperityTest, AQuestBringsALevelAndThatItsReward)
{
	enter();
	EXPECT_EQ(text("labProsperLevel"), "Level 1");
	earn(90);
	for (int i = 0; i < 30; i++)
		player().happened({.what = server::DeedEnum::BATTLE_WON});
	wait(1);
	EXPECT_EQ(text("labProsperProgress"), "90/100");
	tap("gridSeason/btnComplete"); // ten victories; the next of the chain asks for more
	wait(0.3);
	EXPECT_EQ(text("labProsperProgress"), "90/100") << "the sparks are on their way";
	ASSERT_TRUE(waitFor("PathProsperityLvUp", 5));
	wait(3.5);
	EXPECT_EQ(text("PathProsperityLvUp/labLv"), "Level 2");
	tapBeside();
	wait(1);
	// A level takes 100 experience and the quest brings 100: 90 + 100 = 190 is one level with 90
	// over. The bar therefore reads the same before and after, and only the level tells the two
	// apart.
	EXPECT_EQ(text("labProsperProgress"), "90/100");
	EXPECT_EQ(text("labProsperLevel"), "Level 2");

	tap("btnReward");
	wait(1);
	int64_t before = count(gold);
	tap("rewardScrollView/FreeItemView");
	wait(1);
	EXPECT_EQ(count(gold), before + 1000);
	tapBeside();
	tap("btnOneComplete"); // the second level
	wait(1);
	tapBeside();
	EXPECT_FALSE(isShown("btnOneComplete"));
	EXPECT_EQ(path()["freeLvs"].size(), 2u);
}

TEST_F(PathProsperityTest, TheBoughtPassPaysForLevelsBehind)
{
	enter();
	// At 100 a level, 250 experience is level 3 with 50 over, hence the three paid levels that are
	// collected once the pass is bought.
	earn(250);
	tap("btnReward");
	wait(1);
	tap("btnOneComplete");
	wait(1);
	tapBeside();
	tap("btnBuy");
	wait(1);
	tap("btnNormalBuy");
	wait(6);
	tapBeside(); // what came with it
	EXPECT_FALSE(isShown("btnBuy"));
	int64_t before = count(crystals);
	tap("btnOneComplete");
	wait(1);
	tapBeside();
	EXPECT_EQ(count(crystals), before + 40);
	EXPECT_EQ(path()["payLvs"].size(), 3u);

	before = count(crystals);
	tap("btnIncrease");
	wait(1);
	// Adding first and then emptying the field shows that the count falls back to one; the second
	// btnAdd makes it two levels, 50 + 100 = 150 experience for 75 crystals.
	tap("BuyingExperience/btnAdd");
	tap("BuyingExperience/editBox");
	for (int code : {engine::KeyEvent::backspace, engine::KeyEvent::enter}) // an empty field is one level
		engine::director().touches().key({.code = code});
	tap("BuyingExperience/btnAdd");
	tap("BuyingExperience/btnBuy"); // 50 experience to level 4, and 100 more
	wait(1);
	tap("btnDefine");
	wait(5);
	EXPECT_EQ(count(crystals), before - 75);
	EXPECT_EQ(path()["prosperLv"], 5);
}

TEST_F(PathProsperityTest, WhatASeasonLeavesWaitsInTheCity)
{
	enter();
	earn(100);
	tap("btnBack");
	int64_t before = count(gold);
	server().world().calendar().finish(920100100);
	server().world().calendar().start(920100100);
	wait(5);
	EXPECT_TRUE(isShown("PathProsperityReissue"));
	// count() asks the server, so the gold has not been given when the box appears, but only once
	// it is tapped away.
	EXPECT_EQ(count(gold), before);
	tapBeside();
	wait(1);
	EXPECT_EQ(count(gold), before + 1000);
	EXPECT_EQ(path()["prosperLv"], 1);
	EXPECT_TRUE(path()["clientReward"].empty());
}

// Whatever becomes of an answer, the bar shows what the server knows, and a quest pays once.
TEST_F(PathProsperityTest, ALostAnswerLeavesTheBarRight)
{
	enter();
	for (int i = 0; i < 10; i++)
		player().happened({.what = server::DeedEnum::BATTLE_WON});
	wait(1);
	server().add({.request = "prosperFinishQuest", .error = "TASK_NOT_READY"});
	tap("gridSeason/btnComplete");
	wait(1);
	server().add({.request = "prosperFinishQuest", .late = 60}); // heard, but never answered
	tap("gridSeason/btnComplete");
	wait(0.5);
	server().dropAfter(0);
	wait(10);
	EXPECT_EQ(text("labProsperLevel"), "Level 2");
	EXPECT_EQ(path()["prosperLv"], 2);
	// One payment of 100 takes level 1 to exactly level 2 with nothing over; a second one for the
	// repeated request would show as level 3.
	EXPECT_EQ(path()["prosperExp"], 0);
}
