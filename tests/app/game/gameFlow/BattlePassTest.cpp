/*
 * Lets the server's player do deeds that bring points for the event's pass, and checks which
 * rewards can be taken, on which track and how often. The deeds are reported straight to the
 * server, so the client needs a wait before its controller or its screen knows of them. Rewards
 * are counted in the server's store, not on the screen.
 */
#include "app/common/ui/UIMgr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityBattlePassCtrl.h"
#include "support/Game.h"

using namespace game;

struct BattlePassTest : test::Game {};

// The event's pass: points reach targets, and a track that is bought later still has the rewards of those behind.
TEST_F(BattlePassTest, PointsReachTargetsOnEachTrack)
{
	constexpr int event = 920100022, crystals = 3;
	using GiftType = ActivitySeasonDef::BattlePassGiftType;
	logIn();
	auto &passes = ctrl<ActivityBattlePassCtrl>();
	server::Player &player = *server().player("player");
	ASSERT_EQ(passes.getCurActivityID(), event);
	EXPECT_EQ(passes.getCurTargetIndex(event), 0);
	EXPECT_FALSE(passes.getHasRewardIndex(event));

	// Ten tasks and a chest come to 105 points, which is enough for the second target but not for
	// the third.
	player.happened({.what = server::DeedEnum::TASK_DONE, .count = 10});
	player.happened({.what = server::DeedEnum::CHEST_OPENED});
	wait(1);
	EXPECT_EQ(passes.getBattlePassData(event)->points, 105);
	EXPECT_EQ(passes.getCurTaskPoint(event, 1), 100);
	EXPECT_EQ(passes.getCurTargetIndex(event), 2);
	// Gives the first target with something left to take, and 0 when there is none: 1 here, 2 once
	// the first is taken, then 0.
	EXPECT_EQ(passes.getHasRewardIndex(event), 1);
	passes.requestGetBattlePassReward(1, event);
	wait(1);
	EXPECT_EQ(passes.getHasRewardIndex(event), 2);
	passes.requestGetBattlePassAllReward(event);
	wait(1);
	EXPECT_FALSE(passes.getHasRewardIndex(event));

	int64_t before = player.count({.type = crystals});
	passes.requestBuyBattlePassGift(780301, event);
	// What is bought arrives some time after it is paid, hence the longer wait.
	wait(6);
	EXPECT_TRUE(passes.isGiftPayByType(event, GiftType::JUNIOR));
	EXPECT_FALSE(passes.isGiftPayByType(event, GiftType::SENIOR));
	// Back to 1, because the bought track has its own rewards for the targets already taken on the
	// free one.
	EXPECT_EQ(passes.getHasRewardIndex(event), 1);
	passes.requestGetBattlePassAllReward(event);
	wait(1);
	// Counted from before the purchase, so the sum covers all that came since.
	EXPECT_EQ(player.count({.type = crystals}), before + 100 + 30 + 40);
	EXPECT_TRUE(passes.isTargetReceived(event, GiftType::JUNIOR, 2));
	end();
	start(); // the server keeps it
	logIn();
	// Asks for the controller anew, as the one above belonged to the game that has ended.
	EXPECT_FALSE(ctrl<ActivityBattlePassCtrl>().getHasRewardIndex(event));
}

TEST_F(BattlePassTest, ATapTakesWhatHasBeenReached)
{
	constexpr int gold = 1;
	logIn();
	server::Player &player = *server().player("player");
	gUIMgr->show("ActivityBattlePassView");
	wait(1);
	int64_t before = player.count({.type = gold});
	// No target is reached yet, so the tap may not give anything. tapBeside() closes what it
	// opened.
	tap("rowFree/btnTouch"); // it only tells what it is
	wait(1);
	tapBeside();
	EXPECT_EQ(player.count({.type = gold}), before);
	player.happened({.what = server::DeedEnum::TASK_DONE, .count = 4});
	wait(1);
	tap("rowFree/btnTouch");
	wait(1);
	EXPECT_EQ(player.count({.type = gold}), before + 1500);
	EXPECT_FALSE(isShown("btnAll"));
}

TEST_F(BattlePassTest, WhatHasBeenReachedIsGivenWhenItEnds)
{
	constexpr int event = 920100022, gold = 1;
	logIn();
	server::Player &player = *server().player("player");
	int64_t before = player.count({.type = gold});
	// Four tasks are enough for the first target. Nobody takes its reward, so the event's end has
	// to hand it out.
	player.happened({.what = server::DeedEnum::TASK_DONE, .count = 4});
	gUIMgr->show("ActivityBattlePassView");
	wait(1);
	server().world().calendar().finish(event);
	wait(1);
	EXPECT_EQ(player.count({.type = gold}), before + 1500);
	EXPECT_FALSE(isShown("ActivityBattlePassView"));
	end();
	start();
	logIn();
	// The login after the restart must not give the same reward a second time.
	EXPECT_EQ(server().player("player")->count({.type = gold}), before + 1500) << "once";
}
