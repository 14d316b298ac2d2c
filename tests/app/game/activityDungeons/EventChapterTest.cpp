/*
 * Goes through the event dungeons, the recruits' dungeon and the seasons as a player does, from
 * the hall to the battle and back. The tests move the server's calendar to open, close or repeat
 * an event while a page or a battle is still open, and check where the player ends up and what
 * counts. setPassed() stands in for victories, and leaveOnly() clears the hall so that a card's
 * name leads to one event. The last test damages configuration rows and expects the rest to be
 * shown.
 */
#include "app/common/ui/UIMgr.h"
#include "app/constdef/JumpDef.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityChapterCtrl.h"
#include "server/ActivityEnum.h"
#include "server/ResourceEnum.h"
#include "support/Complaints.h"
#include "support/EventPlayer.h"

using engine::Value;

namespace {

constexpr int trial = 911000601, trialEvent = 930100005; // open on Wednesday at noon

// Dungeons and seasons as a player goes through them.
struct EventChapterTest : test::Events {
	// What the player has won there, as if he had fought.
	void setPassed(int chapterID, int passed)
	{
		// The entries share their data with the player's record, so set() changes what the server
		// knows. The client is then told with a clone, which keeps the message apart from a record
		// that may change again.
		auto player = server().player("player");
		for (Value chapter : player->state("activityChapterSync")["chapters"].items())
			if (chapter["chapterID"] == chapterID)
				chapter.set("passed", passed);
		server().push("activityChapterSync", player->state("activityChapterSync").clone());
		wait(0.5);
	}
	void leaveOnly(int event) // on the list
	{
		// Goes through a copy of the activities, because finishing one may change the calendar's
		// own map during the loop.
		for (auto &[id, other] : std::map(server().world().calendar().activities()))
			if (id != event)
				server().world().calendar().finish(id);
		wait(1);
	}
};

} // namespace

TEST_F(EventChapterTest, ADungeonIsWonStageByStageAndComesAgainHarder)
{
	enterDungeons();
	game::gUIMgr->show("ActivitySectionList", Value::table({{"activityID", trialEvent}}));
	wait(1);
	EXPECT_EQ(text("ActivitySectionList/labName"), "TRIAL OF NATURE\u00a0I");
	auto passed = [] { return game::ctrl<game::ActivityChapterCtrl>().getPassedSectionIndex(trial); };
	tap("ActivitySectionList/btnSection");
	lose();
	ASSERT_TRUE(isShown("ActivitySectionList")) << "a defeat leads back to the stages, too";
	EXPECT_EQ(passed(), 0);
	// Taken after the defeat and before the next fight, so the 8 stamina checked below are the
	// price of the victory alone.
	int64_t stamina = has(game::ResourceIDEnum::PVE_STA), feats = has(game::ResourceIDEnum::FEAT);
	tap("ActivitySectionList/btnSection");
	fightOut();
	wait(2);
	// Both sides are texts and compared character by character: "+12" is greater than "+0" because
	// '1' comes after '0'. That is enough to tell a gain from none.
	EXPECT_GT(text("nodeTroops/numAdd"), "+0") << "the page tells what the first victory has brought";
	leaveVictory();
	EXPECT_EQ(has(game::ResourceIDEnum::PVE_STA), stamina - 8);
	EXPECT_GT(has(game::ResourceIDEnum::FEAT), feats);
	ASSERT_TRUE(isShown("ActivitySectionList")) << "the battle leads back to the stages";
	EXPECT_EQ(passed(), 1);
	int next = game::gConfig->getServerTable("activity_chapter")[trial]["sections"].at(2).toInt();
	jumpToTeam(game::JumpDef::JumpID::ACTIVITYCHAPTER, trial, next);
	ASSERT_TRUE(waitFor("ActivityChapterTroopSelectView"));
	wait(1);
	game::gUIMgr->navigateBack();
	wait(1);
	ASSERT_TRUE(isShown("ActivitySectionList")) << "the stages stand behind the choice of a team";

	// Four victories leave just the last stage, so the next one wins the whole dungeon. The list
	// is closed and shown again to start from there.
	setPassed(trial, 4);
	tapBeside();
	game::gUIMgr->show("ActivitySectionList", Value::table({{"activityID", trialEvent}})); // opens at the next stage
	wait(1);
	tap("ActivitySectionList/btnSection");
	fightOut();
	EXPECT_FALSE(isShown("ActivitySectionPassedView")) << "the victory comes first";
	leaveVictory();
	ASSERT_TRUE(isShown("ActivitySectionPassedView"));
	EXPECT_EQ(text("labAfter"), "II");
	tap("btnSure");
	wait(0.5);
	EXPECT_FALSE(isShown("ActivitySectionList/btnSection"));

	// The next run has to offer the harder chapter, whose number is one higher (911000602 after
	// 911000601), with no stage won.
	server().world().calendar().finish(trialEvent);
	server().world().calendar().start(trialEvent);
	wait(1);
	auto card = game::ctrl<game::ActivityChapterCtrl>().getActivityChapterData(trialEvent);
	ASSERT_TRUE(card);
	EXPECT_EQ(card->chapterID, trial + 1);
	EXPECT_EQ(card->sectionIndex, 0);
}

TEST_F(EventChapterTest, AVictoryCountsThoughTheDungeonHasClosedAndIsAnnouncedAgain)
{
	enterDungeons();
	game::gUIMgr->show("ActivitySectionList", Value::table({{"activityID", trialEvent}}));
	wait(1);
	// Begins at 1 and not 0, so that the 0 at the end proves two things: the new run has reset the
	// count, and the victory from the old one wasn't added to it.
	setPassed(trial, 1);
	tap("ActivitySectionList/btnSection");
	ASSERT_TRUE(waitFor("ActivityChapterTroopSelectView"));
	wait(1);
	tap("ActivityChapterTroopSelectView/btnChallenge");
	ASSERT_TRUE(waitFor("BattleView", 20));
	int64_t feats = has(game::ResourceIDEnum::FEAT);
	// The event ends and is announced again during the battle, so the result reaches a server that
	// is already in another run.
	server().world().calendar().finish(trialEvent);
	server().world().calendar().start(trialEvent);
	playUntil("RewardView/btnNext");
	wait(2);
	EXPECT_GT(has(game::ResourceIDEnum::FEAT), feats);
	EXPECT_EQ(game::ctrl<game::ActivityChapterCtrl>().getPassedSectionIndex(trial), 0) << "the next turn begins anew";
}

TEST_F(EventChapterTest, WhatIsClosedOrOverSaysSo)
{
	enterDungeons();
	auto &calendar = server().world().calendar();
	// With the other events gone, the hall's normal card can only be this one.
	leaveOnly(trialEvent);
	calendar.start(trialEvent); // announced
	wait(1);
	tap("DungeonNormalItem/btnActivity");
	wait(0.3);
	EXPECT_EQ(text("PromptStationTip"), "It hasn't opened yet.");
	calendar.nextStage(trialEvent);
	wait(3);
	tap("DungeonNormalItem/btnActivity");
	wait(1);
	ASSERT_TRUE(isShown("ActivitySectionList"));
	tap("ActivitySectionList/btnLock");
	wait(0.3);
	EXPECT_EQ(text("PromptStationTip"), "Win the stage before it first.");
	// Refuses a single request. The list isn't affected, as the battle is asked for only when the
	// team is confirmed.
	server().add({.request = "battleBegin", .error = "EVENT_OVER", .times = 1});
	tap("ActivitySectionList/btnSection");
	ASSERT_TRUE(waitFor("ActivityChapterTroopSelectView"));
	wait(1);
	tap("ActivityChapterTroopSelectView/btnChallenge"); // refused; the choice stays
	wait(1);
	EXPECT_FALSE(isShown("BattleView"));
	EXPECT_TRUE(isShown("ActivityChapterTroopSelectView"));
	// The list lies beneath the choice of a team when the event ends, so the player is told on the
	// way back, and the list closes then.
	calendar.finish(trialEvent);
	wait(1);
	game::gUIMgr->navigateBack();
	ASSERT_TRUE(waitFor("PromptStationTip"));
	EXPECT_EQ(text("PromptStationTip"), "This event is over.");
	wait(1);
	EXPECT_FALSE(isShown("ActivitySectionList"));
	EXPECT_TRUE(isShown("nodeNoActivity"));
}

TEST_F(EventChapterTest, ALostLinkEndsNoDungeon)
{
	enterDungeons();
	leaveOnly(game::ActivityChapterCtrl::recruitUp);
	game::gUIMgr->show("ActivityChapterView");
	wait(1);
	tap("ActivityChapterView/btnChapter");
	wait(2);
	ASSERT_TRUE(isShown("ActivityChapterView/nodeChapterInfo"));
	// The tip is expected not to come; 12 seconds give the client time to connect again. If one
	// does appear, its text is printed with the failure.
	server().dropAfter(0);
	EXPECT_FALSE(waitFor("PromptStationTip", 12)) << text("PromptStationTip");
}

TEST_F(EventChapterTest, WhoLosesTheRecruitsDungeonStandsWhereHeStood)
{
	constexpr int event = game::ActivityChapterCtrl::recruitUp, chapter = 911001001;
	auto passed = [] { return game::ctrl<game::ActivityChapterCtrl>().getPassedSectionIndex(chapter); };
	enterDungeons();
	leaveOnly(event);
	tap("DumgeonRecruitUpItem/btnActivity");
	wait(1);
	tap("RecriuitUpSectionView/btnSection");
	lose();
	ASSERT_TRUE(isShown("RecriuitUpSectionView"));
	EXPECT_EQ(passed(), 0);
	tap("RecriuitUpSectionView/btnSection");
	fightOut();
	leaveVictory();
	ASSERT_TRUE(isShown("RecriuitUpSectionView"));
	EXPECT_EQ(passed(), 1);
	tap("RecriuitUpSectionView/btnSection"); // the first row's: it is won
	wait(1);
	EXPECT_FALSE(isShown("ActivityChapterTroopSelectView"));

	// Unlike the list of a normal dungeon, this page stays open when its event ends, and a tap on
	// a stage explains why nothing happens.
	server().world().calendar().finish(event);
	wait(1);
	tap("RecriuitUpSectionView/btnSection");
	wait(0.3);
	EXPECT_EQ(text("PromptStationTip"), "This event is over.");
	EXPECT_TRUE(isShown("RecriuitUpSectionView"));
}

TEST_F(EventChapterTest, TheRecruitsDungeonIsOverWhenNobodyCanFightThereAndNoSooner)
{
	constexpr int event = game::ActivityChapterCtrl::recruitUp;
	const std::string over = "This event is over.";
	logIn();
	game::gUIMgr->show("RecriuitUpSectionView", Value::table({{"activityID", event}}));
	// The login after the cut is answered 3 seconds late, which stretches the time without a link.
	// The loop looks every 0.1 seconds for 5 seconds, so it covers the delay and about two seconds
	// after it; a single look at the end could miss a label that was wrong for a moment.
	server().add({.request = "loginauth", .late = 3});
	server().dropAfter(0);
	for (int i = 0; i < 50; i++) {
		wait(0.1);
		ASSERT_NE(text("RecriuitUpSectionView/labTime"), over) << "the link is only being mended";
	}
	// The event isn't finished here, it only moves to its next stage, in which there is no more
	// fighting. That alone has to change the label.
	server().world().calendar().nextStage(event);
	wait(2);
	EXPECT_EQ(text("RecriuitUpSectionView/labTime"), over);
}

TEST_F(EventChapterTest, ASeasonRemembersTheLevelOnWhichOneFights)
{
	constexpr int event = game::ActivityEnum::SUMMERLOVE;
	auto &events = game::ctrl<game::ActivityChapterCtrl>();
	// Each level of a season is a chapter of its own, so the level is turned into a chapter before
	// its victories are counted.
	auto passed = [&](int level) { return events.getPassedSectionIndex(events.getActivityChapterID(event, level)); };
	enterDungeons();
	leaveOnly(event);
	tap("DungeonSeasonItem/btnActivity");
	wait(1);
	tap("ActivitySeasonSectionView/btnLv2");
	wait(1);
	tap("ActivitySeasonSectionView/btnSection");
	lose();
	ASSERT_TRUE(isShown("ActivitySeasonSectionView"));
	EXPECT_TRUE(isShown("btnLv2/iconChoose"));
	EXPECT_EQ(passed(2), 0);
	tap("ActivitySeasonSectionView/btnSection");
	fightOut();
	leaveVictory();
	ASSERT_TRUE(isShown("ActivitySeasonSectionView"));
	// The victory belongs to level 2 alone; level 1 would show it if the battle had been reported
	// for the wrong chapter.
	EXPECT_EQ(passed(1), 0);
	EXPECT_EQ(passed(2), 1);
	game::gUIMgr->navigateBack();
	wait(1);
	tap("DungeonSeasonItem/btnActivity");
	wait(1);
	EXPECT_TRUE(isShown("btnLv2/iconChoose"));
	setPassed(events.getActivityChapterID(event, 2), 5);
	// Rows count from 1, so 1 means that the list stands at its beginning and a higher number that
	// it has scrolled.
	auto topRow = [this] {
		return actor().find("ActivitySeasonSectionView/sectionScrollView")->as<game::commonAutoScrollList>()->getTopIndex();
	};
	EXPECT_GT(topRow(), 1) << "the next stage is in sight";
	tap("ActivitySeasonSectionView/btnLv1");
	wait(0.5);
	EXPECT_EQ(topRow(), 1);

	server().world().calendar().finish(event);
	wait(1);
	EXPECT_FALSE(isShown("ActivitySeasonSectionView"));
	EXPECT_TRUE(isShown("nodeNoActivity"));

	server().world().calendar().start(event);
	server().world().calendar().nextStage(event);
	wait(1);
	// Without the hall on the stack, a jump that simply built the usual way would put it there.
	// The season's page has to stay on top.
	game::gUIMgr->closeByName("ActivityDungeonsView");
	game::gUIMgr->show("ActivitySeasonSectionView", Value::table({{"activityID", event}}));
	game::ctrl<game::SystemJumpCtrl>().JumpTo(game::JumpDef::JumpID::ACTIVITYCHAPTER, // as a battle ends
											  Value::table({{"chapterID", events.getActivityChapterID(event, 2)}}));
	wait(1);
	EXPECT_EQ(game::gUIMgr->getStackTop()->_name, "ActivitySeasonSectionView") << "it was opened past the hall";
}

// An update may bring rows that don't fit together: what they belong to is left out, and all else is there.
TEST_F(EventChapterTest, ABrokenRowCostsOneCard)
{
	logIn();
	// Changes to a row go into the configuration the client reads, so they have to be made before
	// the views open.
	auto row = [](const char *table, int id) { return game::gConfig->getServerTable(table)[id]; }; // shared
	// Announced before the views open, since the complaints come while the cards are built. The
	// first belongs to the challenges' layout, the second to the season that has lost its
	// prefabName, and the third to the seat moved to 8.
	test::expectComplaint("no layout \"NoSuchCard\"");
	test::expectComplaint("no layout \"\"");
	test::expectComplaint("no seat on the map");
	for (Value challenge : game::gConfig->getServerTable("activity_challenge").items())
		challenge.set("item", "NoSuchCard");
	row("activity_seat", 12).set("seat", 8);
	row("activity_season", game::ActivityEnum::SUMMERLOVE).set("prefabName", Value());
	// Without its rewards to show, the first stage still has to appear in the list, which is
	// checked at the end.
	row("activity_section", row("activity_chapter", trial)["sections"].at(1).toInt()).set("rewardShow", Value());
	game::gUIMgr->show("ActivityDungeonsView");
	wait(1);
	EXPECT_TRUE(isShown("DungeonNormalItem"));
	EXPECT_FALSE(isShown("DungeonSeasonItem"));
	game::gUIMgr->show("ActivityChapterView");
	wait(1);
	EXPECT_TRUE(isShown("ActivityChapterView/btnChapter"));
	game::gUIMgr->show("ActivitySectionList", Value::table({{"activityID", trialEvent}}));
	wait(1);
	EXPECT_TRUE(isShown("ActivitySectionList/btnSection"));
}
