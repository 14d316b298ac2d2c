/*
 * Plays the adventure through the client's screens against a server held by the test, and compares
 * what the views show with what the controllers report. One test goes the whole way: a lost
 * battle, a won one, a new day, then the event ending and starting anew. Each step there builds on
 * the state the one before has left, so their order matters. The other test skips ahead by a
 * server command to a stage that has no price.
 */
#include "app/common/ui/UIMgr.h"
#include "app/constdef/JumpDef.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/AdventureChapterCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/guide/guideCtrl.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "server/Commands.h"
#include "server/ResourceEnum.h"
#include "support/EventPlayer.h"

using engine::Value;

// The adventure, from its path through a battle to the next stage and the next day.
struct AdventureTest : test::Events {
	int64_t strength() { return has(game::ResourceIDEnum::ADVENTURE_STA); }
};

TEST_F(AdventureTest, AStageIsWonAndStrengthComesBackEveryDay)
{
	constexpr int event = 920100008;
	logIn();
	weaken(1);
	game::gUIMgr->show("AdventureChapterMainView");
	hearStory();                // of its beginning
	tap("nodePoint02/btnBase"); // locked
	wait(0.5);
	EXPECT_FALSE(isShown("AdventureSectionInfoView"));
	tap("nodePoint01/btnBase");
	ASSERT_TRUE(waitFor("AdventureSectionInfoView"));
	wait(1);
	// Kept to compare after the battle; checking that it isn't empty stops two silent moments from
	// passing as the same music.
	std::string music = game::soundAux->getPlayingSelectorInfo().labelName;
	EXPECT_NE(music, "");
	tap("AdventureSectionInfoView/btnChallenge");
	lose("AventureChapterTroopSelectView");
	ASSERT_TRUE(waitFor("AdventureChapterMainView", 20));
	EXPECT_TRUE(isShown("nodePoint02/nodeLock")) << "a defeat leads no further";
	EXPECT_EQ(game::soundAux->getPlayingSelectorInfo().labelName, music);
	// A battle costs one, lost or won: 4 after this defeat, 3 after the victory below, and 5 again
	// a day later.
	EXPECT_EQ(strength(), 4);
	EXPECT_TRUE(game::ctrl<game::guideCtrl>().isGuideFinished(2090)) << "the first battle has been explained";
	jumpToTeam(game::JumpDef::JumpID::ADVENTURECHAPTER, 915000001, 915001001);
	fightOut("AventureChapterTroopSelectView");
	EXPECT_EQ(strength(), 3);
	EXPECT_FALSE(game::ctrl<game::AdventureChapterCtrl>().isPassSection(915001001)) << "it is news until the path is seen";
	leaveVictory();
	ASSERT_TRUE(waitFor("AdventureChapterMainView", 20));
	EXPECT_TRUE(game::ctrl<game::AdventureChapterCtrl>().isPassSection(915001001));
	wait(3);
	EXPECT_FALSE(isShown("nodePoint02/nodeLock"));
	EXPECT_TRUE(isShown("nodePoint03/nodeLock"));
	server().pass(86400);
	wait(2);
	EXPECT_EQ(strength(), 5);
	EXPECT_EQ(game::ctrl<game::AdventureChapterCtrl>().getStamina(), 5);

	auto &calendar = server().world().calendar();
	calendar.finish(event);
	wait(1);
	EXPECT_FALSE(isShown("AdventureChapterMainView"));
	calendar.start(event); // anew, and only announced
	wait(1);
	game::gUIMgr->show("AdventureChapterMainView");
	wait(0.3);
	EXPECT_EQ(text("PromptStationTip"), "The adventure hasn't begun yet.");
	// Starting the event again wipes its progress, though 915001001 had been passed before.
	EXPECT_EQ(game::ctrl<game::AdventureChapterCtrl>().getChapterPassSectionID(), 0);
}

TEST_F(AdventureTest, AFreeStageCostsNoStrength)
{
	logIn();
	// Counts the stages up to this one as done, so the third point can be tapped without a battle
	// first.
	EXPECT_EQ(server::obey(server(), "adventurePassSection {sectionID = 915001002}"), "");
	wait(1);
	game::gUIMgr->show("AdventureChapterMainView");
	hearStory();
	tap("nodePoint03/btnBase");
	ASSERT_TRUE(waitFor("AdventureSectionInfoView"));
	wait(1);
	EXPECT_FALSE(isShown("AdventureSectionInfoView/rowPrice"));
	tap("AdventureSectionInfoView/btnChallenge");
	hearStory();
	lose("AventureChapterTroopSelectView");
	EXPECT_EQ(strength(), 5);
}
