/*
 * Sends carriages out by tapping through the diplomacy screen, and moves the server's clock to
 * bring them home. What the screen shows is compared with the status that the client's controller
 * holds. The second test makes the server refuse one request and withhold the answer to another.
 * The helpers need a login first, and open() before send().
 */
#include "app/common/ui/UIMgr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/DiplomacyCtrl.h"
#include "server/ResourceEnum.h"
#include "support/Game.h"

using namespace game;

namespace {

using Status = DiplomacyCtrl::DiplomacyStatus;
constexpr int tax = 31;

struct DiplomacyTest : test::Game {
	server::Player &lord() { return *server().player("player"); }
	int status(int index) { return ctrl<DiplomacyCtrl>().getDiplomacyQueueStatus(index); }
	void open()
	{
		gUIMgr->show("DiplomacyMainView");
		wait(0.5);
	}
	// Works only for a carriage that is ready. If the server refuses, it returns all the same, so
	// the caller has to check the status.
	void send(const char *carriage)
	{
		tap(std::string(carriage) + "/btnChooseHero");
		wait(0.5);
		tap("ChooseMinister/btnHero");
		wait(0.5);
	}
};

} // namespace

TEST_F(DiplomacyTest, ACarriageGoesOutAndItsPresentsWaitTheNextDay)
{
	logIn();
	open();
	EXPECT_EQ(status(1), Status::READY);
	send("diplomacyCarriageItem1");
	EXPECT_FALSE(isShown("ChooseMinister"));
	EXPECT_EQ(text("diplomacyCarriageItem1/stateTxt"), "On the road");
	tap("diplomacyCarriageItem2/btnChooseHero");
	wait(0.5);
	constexpr engine::Point lastOfSix{511, 620};
	actor().tap(lastOfSix);
	wait(0.5);
	EXPECT_TRUE(isShown("ChooseMinister")) << "who is on the road can't go twice";
	EXPECT_FALSE(isShown("CommonMsgTip")) << "so nobody is asked whether he shall";
	tap("MainTopView/btnBack");
	wait(0.5);
	send("diplomacyCarriageItem2");
	// Only the second carriage is hurried home. The first stays on the road, so that its journey
	// can go on over the restart.
	tap("diplomacyCarriageItem2/btnSpeedUp");
	wait(0.5);
	tap("DiplomacySpeedUpView/btnConfirm");
	wait(0.5);
	EXPECT_EQ(text("diplomacyCarriageItem2/stateTxt"), "Back home");

	end();
	start(); // the kingdom's clock went on
	// A day in seconds, passed while nobody is logged in; the client has to learn of the return at
	// its login.
	server().pass(86400);
	logIn();
	open();
	EXPECT_EQ(text("diplomacyCarriageItem1/stateTxt"), "Back home");
	tap("diplomacyCarriageItem1/btnOpenRwd");
	wait(0.5);
	tap("BoxOpenView/btnOpenRwd");
	wait(2);
	EXPECT_FALSE(isShown("BoxOpenView"));
	EXPECT_TRUE(isShown("GetItemViewNew"));
	EXPECT_EQ(status(1), Status::IDLE);
	EXPECT_TRUE(isShown("diplomacyCarriageItem1/nodeRest"));
	server().pass(3 * 3600);
	wait(2);
	EXPECT_TRUE(isShown("diplomacyCarriageItem1/nodePrepare")) << "the next tribute is ready";
}

TEST_F(DiplomacyTest, WhatGoesWrongOnTheRoad)
{
	logIn();
	open();
	// Serves for one request: the same carriage gets away at the second try below.
	server().add({.request = "diplomacyDispatch", .error = "CARRIAGE_NOT_READY"});
	send("diplomacyCarriageItem1");
	EXPECT_EQ(status(1), Status::READY);
	EXPECT_TRUE(isShown("diplomacyCarriageItem1/btnChooseHero"));

	send("diplomacyCarriageItem1");
	server().pass(86400);
	wait(2);
	EXPECT_EQ(text("diplomacyCarriageItem1/stateTxt"), "Back home");
	tap("diplomacyCarriageItem1/btnOpenRwd");
	wait(0.5);
	// 60 seconds are more than the 13 waited below, so the presents can't be shown by this answer.
	// They have to come through the new connection.
	server().add({.request = "diplomacyOpen", .late = 60}); // heard, but never answered
	tap("BoxOpenView/btnOpenRwd");
	wait(1);
	server().dropAfter(0);
	wait(12);
	EXPECT_FALSE(isShown("BoxOpenView"));
	EXPECT_TRUE(isShown("GetItemViewNew")) << "he sees what has come";
	EXPECT_EQ(status(1), Status::IDLE) << "the presents are there, once";
}
