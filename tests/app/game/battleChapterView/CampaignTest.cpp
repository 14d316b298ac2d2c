/*
 * Leads a simulated player through the campaign map, with its chapters, stages, battles, chests
 * and sweeps, and checks both what the screen shows and what the server has booked. The fixture
 * adds node paths, a look into the server's purse and a way to play a battle to its end. Some
 * tests earn their progress by fighting; others push a pveSync to the client and skip the battles.
 * Taps and pushes need time to show, hence the waits before the screen is looked at.
 */
#include "server/ResourceEnum.h"
#include "support/BattlePlayer.h"

#include "app/constdef/JumpDef.h"
#include "app/game/battleChapterView/ChapterMapContainer.h"
#include "app/game/battleChapterView/ChapterMapView.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterLocalCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "server/Commands.h"
#include "server/subscription.h"

using engine::Value;

namespace {

// Stage ids used below follow from the chapter's number: 902000000 + number * 10000 + stage. The
// third stage of Meadows is 902010003, the first of chapter 901000051 is 902510001.
constexpr int Meadows = 901000001, Wood = 901000002;

// The campaign as a player goes through it.
struct CampaignTest : test::Battle {
	std::string stage(int section) { return "nodeSectionItem" + std::to_string(section) + "/btnSection"; }
	std::string chapter(int id) { return "btnChapter" + std::to_string(id) + "/btnChapter"; }
	int64_t has(int64_t resource) { return server().player("player")->count({.id = resource}); }
	// btnNext comes up after a defeat too, so this shows only that the battle has ended; the
	// callers check stars or progress afterwards. An ASSERT that fails leaves just this function,
	// and the test goes on after it.
	void win()
	{
		player().playOn();
		ASSERT_TRUE(waitFor("RewardView/btnNext", 20));
		wait(1);
		tap("RewardView/btnNext");
		wait(3);
	}
};

} // namespace

TEST_F(CampaignTest, AChapterIsWonAndTheNextOneOpens)
{
	begin(1);
	// A player starts with 60 stamina and a stage costs 6: 60 - 6 = 54. The stamina counts further
	// down rest on the same two numbers.
	EXPECT_EQ(has(game::ResourceIDEnum::PVE_STA), 54);
	win();
	EXPECT_EQ(has(game::ResourceIDEnum::STAR), 1);
	fight(); // the last one is open now
	win();
	EXPECT_EQ(has(game::ResourceIDEnum::STAR), 3);
	tap("ChapterMapView/btnBack");
	wait(0.4); // the next chapter is shown as it comes open: the map draws back first
	EXPECT_LT(actor().find("chapterMap1")->getScale(), 1);
	wait(4.6);
	EXPECT_EQ(actor().find("chapterMap1")->getScale(), 1);
	tap(chapter(Wood));
	wait(2);
	EXPECT_EQ(text("lblChapterName"), "The Whispering Wood");
	EXPECT_EQ(text("nodeSectionItem902020001/labNum"), "1");
	// Lists in a Value count from one, so at(2) is the second chapter.
	EXPECT_EQ(server().player("player")->state("pveSync")["chapters"].at(2)["chapterID"], Wood);
}

TEST_F(CampaignTest, WhatIsClosedSaysWhy)
{
	logIn();
	tap("tabBattle/btnTab");
	wait(1);
	tap("shadeChapter901000004/iconLock");
	wait(0.5);
	EXPECT_EQ(text("ChapterPlotView/labCondition"), "Win The Amber Coast first");
	tap("ChapterPlotView/btnDefine");
	wait(0.5);
	tap(chapter(Meadows));
	wait(2);
	tap(stage(902010005));
	wait(0.3);
	EXPECT_EQ(text("PromptStationTip"), "Win the stage before it first.");
	EXPECT_FALSE(isShown("SectionInfoView"));

	// without stamina nothing begins, and nothing is lost
	server().player("player")->pay({{.type = game::ResourceTypeEnum::PVE_STA, .id = game::ResourceIDEnum::PVE_STA, .count = 55}});
	// 55 of the 60 points are gone and 5 are left, one too few for a stage.
	tap(stage(902010004));
	wait(0.5);
	tap("btnChallenge");
	wait(1);
	tap("ChapterTroopSelectView/btnChallenge");
	wait(1);
	EXPECT_FALSE(isShown("BattleView"));
	EXPECT_TRUE(isShown("TipsMainViews")) << "it says what is missing, and where to find more";
	tapBeside();
	EXPECT_EQ(has(game::ResourceIDEnum::PVE_STA), 5);
	// 300 s bring one point, and 5 + 1 = 6 just pays for the stage, so the same button has to work
	// now.
	wait(300); // a point comes back
	tap("ChapterTroopSelectView/btnChallenge");
	EXPECT_TRUE(waitFor("BattleView"));
}

// A story can make the map show a stage as the current one although the player is further. That
// concerns the picture alone, so leaving the chapter and entering it again has to bring back the
// real progress.
TEST_F(CampaignTest, AStoryShowsAStageAsTheNextOne)
{
	logIn();
	tap("tabBattle/btnTab");
	wait(1);
	auto &map = dynamic_cast<game::ChapterMapView &>(*game::gUIMgr->getByName("ChapterMapView"));
	int arrived = 0;
	auto count = engine::ValueFunction([&](const engine::ValueList &) -> Value { return ++arrived; });
	// The map finds the callback by this exact key, spelling included; arrived == 1 below shows
	// that it ran, and ran once.
	map.setJumpParam(Value::table({{"chapterID", Meadows}, {"srcollCompletedCallback", count}}));
	wait(2);
	EXPECT_EQ(arrived, 1);
	ASSERT_TRUE(isShown("nodeSectionItem902010002"));
	auto isAhead = [&](int section) { return isShown("nodeSectionItem" + std::to_string(section) + "/nodeLock"); };
	EXPECT_FALSE(isAhead(902010003)); // he is further
	map.showSectionBattle(902010002);
	// The stages take no taps while one of them opens; 2.5 s later they must do so again.
	EXPECT_FALSE(map.enabledClickForSectionItem()) << "it comes open once more";
	wait(2.5);
	EXPECT_TRUE(map.enabledClickForSectionItem());
	EXPECT_FALSE(isAhead(902010002));
	EXPECT_TRUE(isAhead(902010003));
	map.showSectionWarning(902010005);
	wait(0.5);
	EXPECT_TRUE(isShown("nodeSectionItem902010005/sectionBossWarning"));
	tap("btnBack");
	wait(2);
	tap(chapter(Meadows));
	wait(2);
	EXPECT_FALSE(isAhead(902010003)) << "as things are";
}

TEST_F(CampaignTest, ChestsAreOpenedAndWonStagesSwept)
{
	logIn();
	tap("tabBattle/btnTab");
	wait(1);
	tap(chapter(Meadows));
	wait(3);
	int64_t crystals = has(game::ResourceIDEnum::CRYSTAL), gold;
	tap("nodeBox2/btnBox"); // not reached yet: tells what is in it
	wait(0.5);
	EXPECT_TRUE(isShown("ItemQuickLookTipView"));
	tap("ItemQuickLookTipView/btnTouch");
	wait(0.5);
	EXPECT_TRUE(isShown("ResourceTips") || isShown("ItemNewQuickLookTipView"));
	EXPECT_TRUE(isShown("ItemQuickLookTipView")) << "its other things can be asked about, too";
	tapBeside();
	wait(0.3);
	EXPECT_FALSE(isShown("ItemQuickLookTipView"));
	EXPECT_TRUE(isShown("nodeBox1/nodeHint"));
	EXPECT_FALSE(isShown("nodeBox2/nodeHint"));
	tap("nodeBox1/btnBox");
	wait(3);
	EXPECT_FALSE(isShown("nodeBox1/nodeHint"));
	EXPECT_EQ(has(game::ResourceIDEnum::CRYSTAL), crystals + 60);
	tapBeside();
	EXPECT_TRUE(isShown("nodeBox1/iconBoxOpen"));

	tap("btnBack");
	wait(2);
	tap("btnFreeSweep"); // they come with a subscription
	wait(0.5);
	tap("CommonMsgTip/btnDefine");
	wait(1);
	EXPECT_TRUE(isShown("SubscribeNewMainView"));
	tapBeside();
	server::subscribe(*server().player("player"), 30);
	wait(0.5);
	tap("btnFreeSweep"); // where a sweep brings most
	wait(2);
	EXPECT_TRUE(isShown("SectionInfoAdvView/btnSweep"));
	tapBeside();
	wait(0.5);

	tap(stage(902010001));
	wait(0.5);
	tap("btnSweep"); // a free one
	wait(0.5);
	tap("SectionSweepFreeView/btnAdd");
	tap("SectionSweepFreeView/btnAdd");
	tap("SectionSweepFreeView/btnAdd"); // there are no more than three
	EXPECT_EQ(text("labelCostRes2"), "3 / 3");
	gold = has(game::ResourceIDEnum::GOLD);
	tap("btnDefine");
	wait(3);
	EXPECT_EQ(has(game::ResourceIDEnum::FREE_SWEEP), 0);
	// Free sweeps spare the ticket but not the stamina: 60 - 3 * 6 = 42.
	EXPECT_EQ(has(game::ResourceIDEnum::PVE_STA), 42);
	EXPECT_EQ(has(game::ResourceIDEnum::GOLD), gold + 3 * 800);
	tapBeside();
	tap("btnSweep"); // from now on for a ticket
	wait(0.5);
	tap("btnDefine");
	wait(3);
	EXPECT_EQ(server().player("player")->count({.type = game::ResourceTypeEnum::ITEM, .id = 227010001}), 9);
	// The ticket sweep took 6 more, 42 - 6 = 36, so this leaves the player with nothing.
	server().player("player")->pay({{.type = game::ResourceTypeEnum::PVE_STA, .id = game::ResourceIDEnum::PVE_STA, .count = 36}});
	tapBeside();
	tap("SectionSweepView/btnDefine"); // tells where to get more
	wait(0.5);
	// Three free sweeps and one for a ticket make 4 * 800 = 3200; the last tap, without stamina,
	// must not add a fifth.
	EXPECT_EQ(has(game::ResourceIDEnum::GOLD), gold + 4 * 800);
}

// The same jump leads to two places. With stages won it opens one that can be swept; once the
// command has set the campaign back to its first stage, there is nothing to sweep and it opens a
// stage to fight.
TEST_F(CampaignTest, TasksLeadToWhereOneCanSweep)
{
	logIn();
	auto go = [this] {
		EXPECT_TRUE(game::ctrl<game::SystemJumpCtrl>().JumpTo(game::JumpDef::JumpID::BATTLE_SWEEP));
		wait(3);
	};
	go();
	EXPECT_TRUE(isShown("SectionInfoAdvView/btnSweep"));
	ASSERT_EQ(server::obey(server(), "battlePveChapter 901000001 902010001"), "");
	wait(1);
	go(); // he has to win one first
	EXPECT_TRUE(isShown("SectionInfoView/btnChallenge"));
}

TEST_F(CampaignTest, WhoFightsIsChosenAndRemembered)
{
	logIn();
	tap("tabBattle/btnTab");
	wait(1);
	tap(chapter(Meadows));
	wait(3);
	tap(stage(902010004));
	wait(0.5);
	tap("btnChallenge");
	wait(1);
	tap("place1/btnPlace");
	wait(0.5);
	for (int place = 1; place <= 5; place++)
		tap("place" + std::to_string(place) + "/btnCancel");
	tap("btn_complete");
	wait(0.5);
	tap("ChapterTroopSelectView/btnChallenge"); // not without anybody
	wait(0.5);
	EXPECT_FALSE(isShown("BattleView"));
	tap("MainTopView/btnBack"); // back to the stage
	wait(1);
	tap("SectionInfoView/btnChallenge");
	wait(1);
	tap("btnStrongest");
	tap("place2/btnPlace");
	wait(0.5);
	tap("place2/btnCancel");
	tap("btn_complete");
	wait(0.5);
	tap("ChapterTroopSelectView/btnChallenge");
	ASSERT_TRUE(waitFor("BattleView"));
	EXPECT_FALSE(isShown("ChapterTroopSelectView"));
	// btnStrongest fills five places and the second is emptied again, 5 - 1 = 4. The server must
	// hold the team as it went into battle, not as it was proposed.
	EXPECT_EQ(server().player("player")->state("heroPartySync")["partys"].at(2)["group"].at(1)["heroInfos"].size(), 4u);
}

// The button of the second world goes through three states: hidden at first, then shown but
// answering with a condition once Meadows is won, and open when Wood is won as well.
TEST_F(CampaignTest, BeyondTheSeaLiesAnotherWorld)
{
	logIn();
	tap("tabBattle/btnTab");
	wait(1);
	EXPECT_FALSE(isShown("btnMap2"));
	auto won = [](int chapter, int section) {
		return Value::table({{"chapterID", chapter}, {"sectionID", section}, {"status", 2}});
	};
	Value all = Value::list({won(Meadows, 902010005)});
	// A Value is a handle on shared data, so a clone is sent; otherwise adding to the list further
	// down could change what has already gone out.
	server().push("pveSync", Value::table({{"chapters", all.clone()}}));
	wait(0.5);
	tap("btnMap2"); // seen, but closed
	wait(0.5);
	EXPECT_EQ(text("PromptStationTip"), "Win The Whispering Wood first");
	all.push(won(Wood, 902020006));
	server().player("player")->state("pveSync").set("chapters", all);
	server().push("pveSync", Value::table({{"chapters", all.clone()}}));
	wait(0.5);
	tap("btnMap2");
	wait(2);
	tap(chapter(901000051));
	hearStory();
	wait(2);
	EXPECT_EQ(text("lblChapterName"), "The Isle of Bells");
	EXPECT_TRUE(isShown("nodeSectionItem902510001"));
}

// A harder win brings a star but moves nothing in the campaign: the chapter still stands at its
// fourth stage, though the third was fought. The sweep of the harder stage appears once it has
// been won.
TEST_F(CampaignTest, SomeStagesCanBeFoughtOnceMoreAndHarder)
{
	logIn();
	weaken(1);
	tap("tabBattle/btnTab");
	wait(1);
	tap(chapter(Meadows));
	wait(3);
	tap(stage(902010003));
	wait(0.5);
	tap("nodeHardSection/btnDifficult");
	wait(0.3);
	EXPECT_FALSE(isShown("btnSweep"));
	tap("btnChallenge");
	wait(1);
	tap("ChapterTroopSelectView/btnChallenge");
	ASSERT_TRUE(waitFor("BattleView"));
	win();
	EXPECT_EQ(has(game::ResourceIDEnum::STAR), 1);
	EXPECT_EQ(server().player("player")->state("pveSync")["chapters"].at(1)["sectionID"], 902010004); // where it was
	tap(stage(902010003));
	wait(0.5);
	tap("nodeHardSection/btnDifficult");
	wait(0.3);
	EXPECT_TRUE(isShown("btnSweep"));
}

// The same news is pushed twice. With the map in view it must stay where the player has put it;
// with BagView on top it may turn, and he finds the next chapter when he comes back.
TEST_F(CampaignTest, TheMapTurnsToTheNextChapterOnlyWhileNobodySeesIt)
{
	logIn();
	tap("tabBattle/btnTab");
	wait(1);
	auto land = actor().find("btnChapter" + std::to_string(Meadows));
	// Scrolls far off at once and gives the height at which Meadows then stands, so that a later
	// move of the map shows as a change of this number.
	auto lookAway = [&] {
		game::gUIMgr->get<game::ChapterMapView>()->getCurMap().getMap().scrollToChapter(901000005, false);
		return land->toWorld({}).y;
	};
	auto won = Value::table({{"chapterID", Meadows}, {"sectionID", 902010005}, {"status", 2}});
	double elsewhere = lookAway();
	server().push("pveSync", Value::table({{"chapters", Value::list({won})}}));
	wait(0.5);
	EXPECT_EQ(land->toWorld({}).y, elsewhere);
	game::gUIMgr->show("BagView");
	wait(1);
	server().push("pveSync", Value::table({{"chapters", Value::list({won})}}));
	wait(0.5);
	tap("btnBack");
	wait(1);
	EXPECT_GT(std::abs(land->toWorld({}).y - elsewhere), 100);
	EXPECT_TRUE(isShown("btnChapter" + std::to_string(Wood)));
}

// Both rounds compare with a list of one id: the first visit adds it, the second must add nothing.
TEST_F(CampaignTest, WhoWaitsForAChapterIsToldOnce)
{
	logIn();
	tap("tabBattle/btnTab");
	wait(1);
	std::vector<int> entered;
	game::gUIMgr->get<game::ChapterMapView>()->setShowSectionMapCallback([&](int id) { entered.push_back(id); });
	for (int i = 0; i < 2; i++) {
		tap(chapter(Meadows));
		wait(2);
		EXPECT_EQ(entered, std::vector{Meadows});
		tap("ChapterMapView/btnBack");
		wait(2);
	}
}

// The mark of a due story outlives the story that is told first. It goes when the player has left
// the tab, come back and heard the due one.
TEST_F(CampaignTest, AStoryThatIsDueWaitsForTheOneThatIsTold)
{
	logIn();
	Value won = Value::table({{"chapterID", Meadows}, {"sectionID", 902010005}, {"status", 2}});
	server().push("pveSync", Value::table({{"chapters", Value::list({won})}}));
	wait(0.5);
	auto &seen = game::ctrl<game::ChapterLocalCtrl>();
	seen.setEndPlotDue(won);
	tap("tabBattle/btnTab");
	game::gGameGuide->startPlot(1001);
	wait(1);
	hearStory();
	EXPECT_TRUE(seen.getEndPlotDue());
	tap("tabCastle/btnTab");
	wait(1);
	tap("tabBattle/btnTab");
	hearStory();
	EXPECT_FALSE(seen.getEndPlotDue());
}

TEST_F(CampaignTest, TheTabsComeBackAsWideAsTheWindowIs)
{
	logIn();
	tap("tabBattle/btnTab");
	wait(1);
	tap(chapter(Meadows));
	wait(3);
	// The window changes while the chapter is open, so the bar has to be laid out anew when it
	// returns. It is measured against the width that the director reports, not against 768.
	engine::director().setScreen({768, 1024});
	tap("ChapterMapView/btnBack");
	wait(2);
	auto bar = actor().find("MainBottomView/nodeBar");
	ASSERT_TRUE(bar);
	EXPECT_NEAR(bar->toWorld({0, 0}).x, 0, 0.1);
	EXPECT_NEAR(bar->getContentSize().width, engine::director().screen().size.width, 0.1);
}
