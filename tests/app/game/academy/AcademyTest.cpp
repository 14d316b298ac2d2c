/*
 * Walks through the academy's screens as a player does: reading in the library, tours, levels and
 * seats. enter() shortens the server's times to two minutes, logs in and opens the academy, where
 * a present may lie on top that tapBeside() closes. Some tests change the player's record on the
 * server without telling the client, then cut the link or restart, and check that the screens
 * catch up with the server.
 */
#include "app/game/gameFlow/GameGuide.h"
#include "server/subscription.h"
#include "support/Game.h"

using engine::Value;

namespace {

// The whole academy as a player meets it.
struct AcademyTest : test::Game {
	void enter()
	{
		Value rules = server().world().table("academy_variable")[1]; // shared
		rules.set("academyTime", 120);
		rules.set("configTourTime", 120);
		logIn();
		tap("btnAcademy");
		wait(1);
	}
	std::string seat(int pos, const std::string &node) { return "AcademyNodeSeat" + std::to_string(pos) + "/" + node; }
	void read(int pos) // whoever stands first
	{
		tap(seat(pos, "btnAdd"));
		wait(0.5);
		tap("btnConfirm");
		wait(0.3);
	}
	server::Player &player() { return *server().player("player"); }
};

} // namespace

TEST_F(AcademyTest, HeroesReadAndBringHomeWhatTheyHaveLearnt)
{
	enter();
	EXPECT_EQ(text("AcademyFriendTourView/labRewardNum"), "1,500");
	tapBeside();
	tap("btnLibrary");
	wait(1);
	// The first number counts the free seats, not the taken ones: it falls to 1 when somebody sits
	// down to read.
	EXPECT_EQ(text("labSeatNum"), "2/2");
	read(1);
	EXPECT_EQ(text("labSeatNum"), "1/2");
	auto shows = [&](const char *time, const char *justAfter) { // whole seconds, begun anywhere in one
		std::string shown = text(seat(1, "labTime"));
		return shown == time || shown == justAfter;
	};
	EXPECT_TRUE(shows("2m 0s", "1m 59s"));
	wait(60);
	EXPECT_TRUE(shows("1m 0s", "0m 59s"));

	// the other seat at a touch, which a subscription opens; finished at once for crystals
	EXPECT_TRUE(isShown("nodeQuickUnlockTip"));
	EXPECT_FALSE(isShown("btnOneRead"));
	server::subscribe(player(), 30);
	wait(0.5);
	EXPECT_FALSE(isShown("nodeQuickUnlockTip"));
	tap("btnOneRead");
	wait(0.5);
	tap("btnConfirm");
	wait(1);
	tap(seat(2, "btnSpeedup"));
	wait(0.5);
	EXPECT_EQ(text("ItemBuyTip/labCostNum"), "1");
	tap("btnDefine");
	wait(1);
	EXPECT_EQ(text("resCRYSTAL"), "4,999");
	EXPECT_TRUE(isShown(seat(2, "btnCompleted")));

	// With the 60 seconds waited above, the 120 of the first seat are over. The second was paid
	// for, so one tap collects both.
	wait(60);
	tap("btnOneComplete");
	wait(1);
	EXPECT_TRUE(isShown("CommonListReward/nodeAcademyReward"));
	tap("CommonListReward/btnHero");
	wait(0.5);
	EXPECT_TRUE(isShown("HeroHandbookDetail/btnLevelUp")) << "the player's own hero, not one of level 1";
	tapBeside();
	wait(0.5);
	tapBeside();
	EXPECT_EQ(text("labSeatNum"), "2/2");
	// Read from the server's own record, so the gain is proved there and not just on the screen.
	EXPECT_EQ(player().state("councilSync")["ministers"].at(1)["heroLv"].toInt(), 121);
}

TEST_F(AcademyTest, WhatGoesWrongLeavesTheSeatsAsTheServerKnowsThem)
{
	enter();
	tapBeside();
	tap("btnLibrary");
	wait(1);

	// another device has taken the seat meanwhile
	Value taken = Value::table({{"posID", 1}, {"heroID", 200100045}, {"startTime", player().now()}, {"durationTime", 14400}});
	// The record is changed without a push, so the client still offers seat 1 and only the server
	// can refuse it. A reading of 14400 seconds, four hours, outlasts the whole test.
	player().state("academyDataAllNtc").set("academyData", Value::list({taken}));
	read(1);
	EXPECT_EQ(text("PromptStationTip"), "Somebody is already reading there.");
	EXPECT_TRUE(isShown(seat(1, "btnAdd")));

	// the server has heard it, but its answer never comes
	server().add({.request = "academyStartReadBook", .late = 60});
	read(2);
	EXPECT_TRUE(isShown(seat(2, "btnAdd")));
	// Until now the client knows of neither reading: one was never pushed, and the answer to the
	// other is held back for 60 seconds. Only the new connection, within 10 seconds, can bring
	// both, so this tests the catching up and not the late answer.
	server().dropAfter(0);
	wait(10);
	EXPECT_TRUE(isShown("AcademyLibraryView")) << "the screen stays while the link heals";
	EXPECT_FALSE(isShown(seat(1, "btnAdd")));
	EXPECT_FALSE(isShown(seat(2, "btnAdd")));
	EXPECT_EQ(text("labSeatNum"), "0/2");

	// too poor to finish a book at once
	player().pay({{3, 10003, 5000}});
	server().push("resourceChange", Value::table({{"resources", Value::list({Value::table({{"id", 10003}, {"count", 0}})})}}));
	wait(0.5);
	tap(seat(2, "btnSpeedup"));
	wait(0.5);
	tap("btnDefine");
	wait(0.5);
	EXPECT_TRUE(isShown("TipsMainViews"));
	tapBeside();
	wait(0.5);
	EXPECT_TRUE(isShown("ItemBuyTip"));
	tapBeside();
	tap(seat(2, "btnCancel"));
	wait(0.5);
	tap("btnDefine");
	wait(1);
	EXPECT_TRUE(isShown(seat(2, "btnAdd"))) << "given up instead";
	EXPECT_EQ(text("labSeatNum"), "1/2");

	// all of it is there after a restart, and what has been read meanwhile is told
	end();
	// The four-hour reading in seat 1 has to survive the restart, while seat 2 was given up before
	// it; that makes one free seat of two.
	start();
	enter();
	EXPECT_EQ(text("labSeats"), "2/4");
	tap("btnLibrary");
	wait(1);
	EXPECT_EQ(text("labSeatNum"), "1/2");
	EXPECT_TRUE(isShown(seat(1, "btnSpeedup")));
}

TEST_F(AcademyTest, WhatHasChangedMeanwhileIsToldAndShown)
{
	enter();
	tapBeside();
	tap("btnLibrary");
	wait(1);
	read(1);
	EXPECT_EQ(text("labSeatNum"), "1/2");

	// collected elsewhere while the link was down
	player().state("academyDataAllNtc").set("academyData", Value::list({}));
	// Nothing was pushed about the emptied record, so the client can learn of it only by
	// connecting again.
	server().dropAfter(0);
	wait(10);
	EXPECT_EQ(text("labSeatNum"), "2/2");
	EXPECT_TRUE(isShown(seat(1, "btnAdd")));
	tap("btnBack");
	wait(0.5);
	tap("btnBack");
	wait(0.5);

	Value over = Value::table({{"posID", 1}, {"heroID", 200100005}, {"knowledge", 40}});
	// 14399 seconds are 3 hours (10800) and 3599 seconds, which is 59 minutes and 59 seconds. The
	// text drops the seconds and doesn't round up to 4 hours.
	server().push("academyDataAllNtc",
				  Value::table({{"academyLv", 1}, {"posNum", 2}, {"overList", Value::list({over})}, {"offTime", 14399}}));
	tap("btnAcademy");
	wait(1);
	EXPECT_EQ(text("AcademyAutoView/labelHeroName"), "Willow");
	EXPECT_TRUE(text("AcademyAutoView/lblTips").starts_with("You were away for 3 h 59 min."));
	tap("btnComfirm");
	wait(1);
	EXPECT_TRUE(isShown("AcademyLibraryView"));
	EXPECT_FALSE(isShown("AcademyAutoView"));
}

TEST_F(AcademyTest, APresentWaitsUntilTheGuideHasGone)
{
	logIn();
	game::gGameGuide->startTriggerGuide(2090); // to the adventure: it has nothing to say here
	tap("btnAcademy");
	wait(1);
	EXPECT_FALSE(isShown("AcademyFriendTourView"));
	game::gGameGuide->stopTriggerGuide();
	// Going into the library and back shows the academy anew, now without a guide, and the present
	// that was held back has to appear.
	tap("btnLibrary");
	wait(1);
	tap("btnBack");
	wait(1);
	EXPECT_EQ(text("AcademyFriendTourView/labRewardNum"), "1,500");
}

TEST_F(AcademyTest, AHeroGoesOnTourAndTheAcademyGrows)
{
	enter();
	tapBeside();
	EXPECT_EQ(text("labTour"), "Tours left: 3/3");
	tap("btnTour");
	wait(0.5);
	tap("btnConfirm");
	wait(1);
	EXPECT_FALSE(isShown("labTour"));
	tap("btnTour");
	wait(0.3);
	EXPECT_EQ(text("PromptStationTip"), "Your hero is still on tour.");
	// The 120 seconds are those enter() has set for a tour. The tour is counted as used only in
	// the label shown after the return, 2/3.
	wait(120);
	EXPECT_EQ(text("labTime"), "Back home!");
	tap("btnTour");
	wait(1);
	EXPECT_EQ(text("AcademyTourBackView/labRewardNum"), "+2");
	tapBeside();
	EXPECT_EQ(text("labTour"), "Tours left: 2/3");

	tap("btnLevel");
	wait(0.5);
	EXPECT_TRUE(isShown("_nodeNewAttribute02/iconUp")) << "one more seat";
	EXPECT_FALSE(isShown("_nodeAttribute02/wordMax"));
	tap("btnUpLevel");
	wait(1);
	EXPECT_EQ(text("AcademyLevelUpView/numAfter"), "2");
	tapBeside();
	EXPECT_TRUE(isShown("btnSummom")) << "the next level wants more ministers";
	tapBeside();
	EXPECT_EQ(text("labLevel"), "Level 2");

	tap("btnSeats");
	wait(0.5);
	tap("btnConfirm");
	wait(1);
	// Two different gains: the new level has raised the second number from 4 to 5, and the
	// purchase has raised the first from 2 to 3. The purchase also costs the 100 crystals missing
	// from 5,000 below.
	EXPECT_EQ(text("labSeats"), "3/5");
	EXPECT_EQ(text("resCRYSTAL"), "4,900");
}
