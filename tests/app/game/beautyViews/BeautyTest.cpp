/*
 * Runs the client against a test server and checks that partners won and levels gained reach the
 * court's pages and popups. Changes are made on the server and then pushed as messages, after
 * which the tests wait for views by name and read their labels. Waits between taps give the views
 * time to open and close, so the order of taps and waits matters.
 */
#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/ctrl/ctrlModule/beauty/BeautyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/beauty/BeautyFamilyCtrl.h"
#include "server/Commands.h"
#include "server/PlayerEnum.h"
#include "server/ResourceEnum.h"
#include "support/Game.h"

using namespace game;

struct BeautyTest : test::Game {};

TEST_F(BeautyTest, WhoIsWonSharesTheRoyalLife)
{
	logIn();
	constexpr int64_t Cosimo = 860100003;
	tap("btnHarem");
	ASSERT_TRUE(waitFor("BeautyListView"));
	EXPECT_FALSE(ctrl<BeautyCtrl>().getBeautyInfoByID(Cosimo));
	int family = BeautyFamilyCtrl::getFamilyLevel(2);
	// Giving alone changes the server's player. The client learns of it by the push that follows,
	// which must come second because it sends the partners as they are by then.
	server().player("player")->give({{.type = ResourceTypeEnum::PARTNER, .id = Cosimo, .count = 1}});
	server().push("beautyChange",
				  Value::table({{"partners", server().player("player")->state("beautySync")["partners"].clone()}}));
	wait(0.5);
	ASSERT_TRUE(ctrl<BeautyCtrl>().getBeautyInfoByID(Cosimo));
	EXPECT_EQ(ctrl<BeautyCtrl>().getPartnerSex(Cosimo), int(SexEnum::MALE)); // as the queen likes
	EXPECT_EQ(BeautyFamilyCtrl::getFamilyLevel(2), family + 1);
	EXPECT_TRUE(ctrl<BeautyFamilyCtrl>().hasNewUnlockForShowTip(2));

	gameUtil::commonShowReward({.rewards = Value::list({Value::list({int(ResourceTypeEnum::PARTNER), Cosimo, 1})})});
	wait(3);
	tapBeside();                                  // the popup
	ASSERT_TRUE(waitFor("gamePlotView/labGoOn")); // he tells why he has come
	EXPECT_EQ(text("gamePlotView/labName"), "Cosimo");
	// How many lines he speaks is left open: each tap brings the talk forward until its view is
	// gone, and ten taps are the limit, so a talk that never ends can't hang the test.
	for (int lines = 0; lines < 10 && isShown("gamePlotView"); lines++) {
		actor().tap({320, 900});
		wait(2);
	}
	ASSERT_TRUE(waitFor("PartnerUnlockView"));
	EXPECT_EQ(text("PartnerUnlockView/labText"), "Cosimo comes to your court");
	tap("btnNext");
	wait(1);
	EXPECT_FALSE(isShown("PartnerUnlockView"));
}

TEST_F(BeautyTest, AFamilysNameLeadsToItsPageWhichFollows)
{
	logIn();
	tap("btnHarem");
	ASSERT_TRUE(waitFor("BeautyListView"));
	EXPECT_EQ(text("family1/labFamily"), "Level 1");
	tap("btnBeauty"); // the closest one, Roland
	ASSERT_TRUE(waitFor("PartnerHandbookDetail"));
	wait(1);
	tap("btnClan");
	ASSERT_TRUE(waitFor("HaremClanMainView"));
	EXPECT_EQ(text("HaremClanMainView/labCloseness"), "Closeness of all together: 2 of 3");
	// The page stays open during the push, so the new label proves that it follows the change
	// without being entered again. One more partner lifts the closeness from 2 to the 3 that the
	// next level takes.
	server().player("player")->give({{.type = ResourceTypeEnum::PARTNER, .id = 860100002, .count = 1}});
	server().push("beautyChange",
				  Value::table({{"partners", server().player("player")->state("beautySync")["partners"].clone()}}));
	wait(0.5);
	EXPECT_EQ(text("HaremClanMainView/labLevel"), "Level 2");
	tap("btnBack");
	wait(1);
	EXPECT_TRUE(isShown("PartnerHandbookDetail"));
}

TEST_F(BeautyTest, ANewLevelIsCelebrated)
{
	logIn();
	server().push("playerLevelSync", Value::table({{"level", 31}, {"exp", 0}}));
	ASSERT_TRUE(waitFor("CoronateResultVIew"));
	EXPECT_EQ(text("CoronateResultVIew/labText"), "Level 31");
	wait(1);
	tap("btnNext");
	wait(3);
	EXPECT_FALSE(isShown("CoronateResultVIew")); // once

	// The message brings its own starting level. Counted from the 31 celebrated above, 14 would be
	// a fall, but from 12 it is a rise and is celebrated, with the names of what has opened.
	server().push("playerLevelSync", Value::table({{"level", 14}, {"exp", 0}, {"before", 12}}));
	ASSERT_TRUE(waitFor("CoronateResultVIew"));
	EXPECT_NE(text("CoronateResultVIew").find("Workshop, Hunting Lodge"), std::string::npos) << text("CoronateResultVIew");
	wait(1);
	tap("btnNext");
	wait(3);

	// The land before must be won first, so the schedule is set ahead of the level push that names
	// the new one. An empty answer means that the server has carried out the command.
	const std::string fourthLandWon = "setPveChapterSchedule {chapterID = 901000004, sectionID = 902040006}";
	ASSERT_EQ(server::obey(server(), fourthLandWon), "");
	wait(1);
	server().push("playerLevelSync", Value::table({{"level", 21}, {"exp", 0}, {"before", 20}}));
	ASSERT_TRUE(waitFor("CoronateResultVIew"));
	EXPECT_EQ(text("CoronateResultVIew/labDetail"), "Open to you now: The Ashen Fells");
}
