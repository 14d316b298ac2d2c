/*
 * Takes presents by touch, from letters and from the list of the first days, and compares what the
 * player owns on the server before and after. The waits let a claim be answered and shown before
 * the next tap.
 */
#include "app/common/ui/UIMgr.h"
#include "server/ResourceEnum.h"
#include "support/Game.h"

using namespace game;

struct MailViewsTest : test::Game {
	int64_t crystals() { return server().player("player")->count({ResourceTypeEnum::CRYSTAL}); }
};

TEST_F(MailViewsTest, LettersAreReadClaimedAndDeleted)
{
	logIn();
	tapSystem(10);
	ASSERT_TRUE(waitFor("MailListView"));
	int64_t before = crystals();
	wait(1);
	tap("btnRead"); // the newest
	ASSERT_TRUE(waitFor("MailReadView"));
	EXPECT_EQ(text("MailReadView/txtTitle"), "A PRESENT FROM THE CROWN"); // it is the 23rd of December
	wait(1);
	tap("MailReadView/btnTake");
	wait(3);
	// The newest letter brings 50.
	EXPECT_EQ(crystals(), before + 50);
	tapBeside(); // what has come
	wait(1);
	tapBeside(); // the letter
	wait(1);
	ASSERT_TRUE(isShown("MailListView"));
	EXPECT_EQ(text("labTitle"), "A present from the crown");
	tap("btnAll"); // the welcome
	wait(3);
	// Still counted from the first reading: 50 from the newest letter and 30 from the welcome.
	EXPECT_EQ(crystals(), before + 80);
	tapBeside();
	wait(1);
	tap("btnDelete");
	wait(1);
	EXPECT_TRUE(isShown("MailListView/labNone"));
}

TEST_F(MailViewsTest, WhatTheFirstDaysHaveBroughtIsTakenWithOneTap)
{
	logIn();
	tapSystem(31);
	ASSERT_TRUE(waitFor("SevendaysLoginView"));
	// Read once the view is open, so that only what the tap brings is counted.
	int64_t gold = server().player("player")->count({ResourceTypeEnum::GOLD});
	wait(1);
	tap("day1/btnTake");
	wait(3);
	EXPECT_EQ(server().player("player")->count({ResourceTypeEnum::GOLD}), gold + 10000);
	EXPECT_FALSE(isShown("day1/btnTake"));
}
