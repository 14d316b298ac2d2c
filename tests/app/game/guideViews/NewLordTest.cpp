#include "app/common/ui/UIMgr.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/ctrl/ctrlModule/guide/guideCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/HeroPartyCtrl.h"
#include "app/play/Newcomer.h"
#include "support/BattlePlayer.h"

namespace {

constexpr int Wood = 901000002;

// Somebody who has never seen the game, and does what the screen tells him.
struct NewLordTest : test::Battle {
	NewLordTest()
	{
		end();
		kingdom.clear();
		for (const char *part : {"server", "localSetting.json"}) // the fixture has a kingdom already
			std::filesystem::remove_all(folder.path + part);
		start();
	}
	server::Player &lord() { return *server().player("player"); }
	int chaptersWon()
	{
		int won = 0;
		for (const engine::Value &chapter : lord().state("pveSync")["chapters"].items())
			won += chapter["status"] == 2;
		return won;
	}
};

} // namespace

TEST_F(NewLordTest, IsLedThroughHisFirstTwoChapters)
{
	ASSERT_TRUE(waitFor("btnStart"));
	tap("btnStart");
	std::map<std::string, int> done;
	std::vector<std::string> last;
	game::Newcomer newcomer(actor());
	using Parties = game::HeroPartyCtrl;
	auto party = [] { return game::ctrl<Parties>().getHeroPartyByType(Parties::PartyType::CUSTOMIZE)[1].clone(); };
	bool isSentHome = false;
	for (int step = 0; step < 3000 && chaptersWon() < 2 && newcomer.idle < 40; step++) {
		if (chaptersWon() == 1 && !std::exchange(isSentHome, true)) { // he tries the buttons of his line-up
			engine::Value alone = party();
			alone.set("heroInfos", engine::Value::list({alone["heroInfos"].at(1)}));
			game::ctrl<Parties>().reqHeroPartyReset(Parties::PartyType::CUSTOMIZE, 1, alone);
		}
		if (isShown("gamePlotView/labGoOn") && text("gamePlotView/labName") == lord().lord().nickname) {
			EXPECT_LT(actor().find("gamePlotView/placeRight")->getColor().r, 255) << "only who speaks is bright";
		}
		std::string what = newcomer.doAsTold();
		done[what]++;
		last.push_back(what + " on " + (game::gUIMgr->getStackTop() ? game::gUIMgr->getStackTop()->_name : ""));
		wait(1);
	}
	EXPECT_EQ(chaptersWon(), 2) << "the last things done: "
								<< testing::PrintToString(
									   std::vector(last.end() - std::min<long>(12, long(last.size())), last.end()));
	EXPECT_EQ(party()["heroInfos"].size(), 5u) << "he is shown who could come along";
	EXPECT_EQ(done["says who he is"], 2);
	EXPECT_GE(lord().lord().playerLev, 8);
	EXPECT_GE(lord().lord().heroInfos.size(), 6u) << "the story's heroes have joined";
	EXPECT_GE(done["reads a story"], 10);
	EXPECT_LE(newcomer.battles, 45) << "what he wins makes him strong enough to go on";
}

// The second guide shows him how to let his heroes grow. He would rather fight, and loses.
TEST_F(NewLordTest, FightsOnAndLosesWithoutBeingHeldOrMissingAStory)
{
	constexpr int chapter = 901000001, story = 1002;
	auto hasWonFirst = [] { return game::ctrl<game::ChapterBattleCtrl>().getCurPrgSection(chapter) == 902010002; };
	auto &guides = game::ctrl<game::guideCtrl>();
	ASSERT_TRUE(waitFor("btnStart"));
	tap("btnStart");
	game::Newcomer newcomer(actor());
	bool hasMoved = false;
	for (int step = 0; step < 300 && !(hasWonFirst() && isShown("ChapterMapView")); step++) {
		if (isShown("BattleView") && !std::exchange(hasMoved, true)) {
			ASSERT_TRUE(player().waitForTurn());
			wait(1);
			actor().tap({320, 700});
			wait(0.3);
			ASSERT_TRUE(isShown("GuideView/labTalk")) << "a tap on the field doesn't end them";
			player().move();
			wait(0.3);
			EXPECT_FALSE(isShown("GuideView/labTalk"));
			EXPECT_FALSE(view().isInWaitInputState) << "the move that he is shown counts at once";
		}
		newcomer.doAsTold();
		wait(1);
	}
	wait(3);
	ASSERT_TRUE(game::gGameGuide->hasMainStep());
	for (int i = 0; i < 4; i++) // until the guide lets him go
		actor().tap({320, 560}), wait(0.3);
	changeRows("battle_section", [](engine::Value stage) { stage.set("strength", 60000); });
	tap("nodeSectionItem902010002/btnSection");
	wait(0.5);
	tap("btnChallenge");
	ASSERT_TRUE(waitFor("gamePlotView/labGoOn"));
	server().dropAfter(0);
	wait(10); // the link heals, and the story goes on
	hearStory();
	EXPECT_TRUE(guides.isPlotPlayed(story));
	wait(1);
	tap("ChapterTroopSelectView/btnChallenge");
	ASSERT_TRUE(waitFor("BattleView"));
	ASSERT_TRUE(player().waitForTurn());
	EXPECT_FALSE(isShown("maskGuide")) << "the lessons are over";

	player().playOn();
	ASSERT_TRUE(waitFor("RewardView/btnRevive", 20));
	wait(6);
	EXPECT_FALSE(isShown("GuideView/animationFinger")) << "it is his to decide";
	tap("RewardView/btnRevive");
	ASSERT_TRUE(player().waitForTurn());
	player().playOn();
	ASSERT_TRUE(waitFor("RewardView/btnRetry", 20));
	wait(1);
	tap("RewardView/btnRetry");
	wait(5);
	tap("nodeSectionItem902010002/btnSection");
	wait(0.5);
	tap("btnPlot"); // the end of a story asks the guides
	hearStory();
	tapBeside();
	EXPECT_FALSE(game::gGameGuide->hasGuide());

	tap("ChapterMapView/btnBack");
	wait(2);
	tap("MainBottomView/tabHero");
	wait(2);
	tap("HeroListView/btnHero");
	wait(2);
	tap("HeroHandbookDetail/btnLevelUp");
	wait(1);
	tapBeside();
	tap("MainBottomView/tabBattle");
	wait(1);
	tap("btnChapter901000001/btnChapter");
	wait(3);
	EXPECT_FALSE(game::gGameGuide->hasGuide()) << "he finds his way alone";

	changeRows("battle_section", [](engine::Value stage) { stage.set("strength", 500); });
	enter();
	playUntil("RewardView/btnNext");
	EXPECT_FALSE(game::gGameGuide->isExistMainGuide()) << "his heroes have grown";
}

// The guide to the first battle still runs, and would send him into the same one again.
TEST_F(NewLordTest, LosesHisFirstBattleAndChangesHisLineUp)
{
	changeRows("battle_section", [](engine::Value stage) { stage.set("strength", 60000); });
	ASSERT_TRUE(waitFor("btnStart"));
	tap("btnStart");
	game::Newcomer newcomer(actor());
	for (int step = 0; step < 100 && !isShown("RewardView/btnRevive"); step++) {
		newcomer.doAsTold();
		wait(1);
	}
	tap("RewardView/btnAdjustTeam");
	wait(3);
	ASSERT_TRUE(isShown("ChapterTroopSelectView"));
	EXPECT_FALSE(game::gGameGuide->hasGuide());
	tap("place3/btnPlace");
	wait(1);
	tap("place3/btnCancel");
	tap("btn_complete");
	wait(1);
	auto heroes = [] {
		using Parties = game::HeroPartyCtrl;
		return game::ctrl<Parties>().getHeroPartyByType(Parties::PartyType::CUSTOMIZE)[1]["heroInfos"].size();
	};
	EXPECT_FALSE(isShown("GuideView/animationFinger"));
	wait(5);
	ASSERT_TRUE(isShown("GuideView/animationFinger")) << "he hesitates";
	EXPECT_FALSE(game::gGameGuide->hasGuide());
	ASSERT_EQ(heroes(), 2u);
	EXPECT_EQ(newcomer.doAsTold(), "follows");
	wait(1);
	EXPECT_EQ(heroes(), 3u) << "whoever could come along is called before the fight";
}
