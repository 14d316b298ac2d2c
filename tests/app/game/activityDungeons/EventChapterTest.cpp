#include "app/common/ui/UIMgr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/ActivityChapterCtrl.h"
#include "server/ServerEnum.h"
#include "support/BattlePlayer.h"

using engine::Value;

namespace {

constexpr int trial = 911000601, trialEvent = 930100005; // open on Wednesday at noon

// Dungeons and seasons as a player goes through them.
struct EventChapterTest : test::Battle {
	void enterDungeons()
	{
		logIn();
		weaken(1);
		tap("btnDungeon");
		ASSERT_TRUE(waitFor("ActivityDungeonsView"));
		wait(1);
	}
	// What the player has won there, as if he had fought.
	void setPassed(int chapterID, int passed)
	{
		auto player = server().player("player");
		for (Value chapter : player->state("activityChapterSync")["chapters"].items())
			if (chapter["chapterID"] == chapterID)
				chapter.set("passed", passed);
		server().push("activityChapterSync", player->state("activityChapterSync").clone());
		wait(0.5);
	}
	void fightOut()
	{
		ASSERT_TRUE(waitFor("ActivityChapterTroopSelectView"));
		wait(1);
		tap("ActivityChapterTroopSelectView/btnChallenge");
		ASSERT_TRUE(waitFor("BattleView", 20));
		for (int i = 0; i < 10 && !isShown("RewardView/btnNext"); i++) {
			player().playOn();
			waitFor("RewardView/btnNext", 20);
		}
		wait(1);
		tap("RewardView/btnNext");
		wait(1);
		tapBeside(); // what the first victory has brought
		wait(3);
	}
	int64_t has(int64_t resource) { return server().player("player")->count({.id = resource}); }
};

} // namespace

TEST_F(EventChapterTest, ADungeonIsWonStageByStageAndComesAgainHarder)
{
	enterDungeons();
	game::gUIMgr->show("ActivitySectionList", Value::table({{"activityID", trialEvent}}));
	wait(1);
	EXPECT_EQ(text("ActivitySectionList/labName"), "Trial of Nature I");
	int64_t stamina = has(game::ResourceIDEnum::PVE_STA), feats = has(game::ResourceIDEnum::FEAT);
	tap("ActivitySectionList/btnSection");
	fightOut();
	EXPECT_EQ(has(game::ResourceIDEnum::PVE_STA), stamina - 8);
	EXPECT_GT(has(game::ResourceIDEnum::FEAT), feats);
	ASSERT_TRUE(isShown("ActivitySectionList")) << "the battle leads back to the stages";
	EXPECT_EQ(game::ctrl<game::ActivityChapterCtrl>().getPassedSectionIndex(trial), 1);

	setPassed(trial, 4);
	tapBeside();
	game::gUIMgr->show("ActivitySectionList", Value::table({{"activityID", trialEvent}})); // opens at the next stage
	wait(1);
	tap("ActivitySectionList/btnSection");
	fightOut();
	ASSERT_TRUE(isShown("ActivitySectionPassedView"));
	EXPECT_EQ(text("labAfter"), "II");
	tap("btnSure");
	wait(0.5);
	EXPECT_FALSE(isShown("ActivitySectionList/btnSection"));

	server().world().calendar().finish(trialEvent);
	server().world().calendar().start(trialEvent);
	wait(1);
	auto card = game::ctrl<game::ActivityChapterCtrl>().getActivityChapterData(trialEvent);
	ASSERT_TRUE(card);
	EXPECT_EQ(card->chapterID, trial + 1);
	EXPECT_EQ(card->sectionIndex, 0);
}

TEST_F(EventChapterTest, WhatIsClosedOrOverSaysSo)
{
	enterDungeons();
	auto &calendar = server().world().calendar();
	for (auto &[id, event] : std::map(calendar.activities())) // one is left
		if (id != trialEvent)
			calendar.finish(id);
	wait(1);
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
	server().add({.request = "battleBegin", .error = "EVENT_OVER", .times = 1});
	tap("ActivitySectionList/btnSection");
	ASSERT_TRUE(waitFor("ActivityChapterTroopSelectView"));
	wait(1);
	tap("ActivityChapterTroopSelectView/btnChallenge"); // refused; the choice stays
	wait(1);
	EXPECT_FALSE(isShown("BattleView"));
	EXPECT_TRUE(isShown("ActivityChapterTroopSelectView"));
	calendar.finish(trialEvent);
	wait(1);
	game::gUIMgr->navigateBack();
	wait(1);
	tap("ActivitySectionList/btnSection");
	wait(0.3);
	EXPECT_EQ(text("PromptStationTip"), "This event is over.");
	tapBeside();
	EXPECT_TRUE(isShown("nodeNoActivity"));
}
