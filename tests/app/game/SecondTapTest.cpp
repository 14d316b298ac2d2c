#include "app/common/ui/UIMgr.h"
#include "app/constdef/ItemDef.h"
#include "app/game/commonView/controls/commonTagNode.h"
#include "app/game/duel/DuelBattle.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/AllianceBossCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/competition/competitionCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityBoardCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/DiplomacyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerResourceCtr.h"
#include "app/game/guideViews/GuideView.h"
#include "server/ActivityEnum.h"
#include "server/Commands.h"
#include "server/ResourceEnum.h"
#include "server/TaskEnum.h"
#include "support/BattlePlayer.h"

using namespace game;

// People double-click. What the first tap was meant for happens, and nothing else.
struct SecondTapTest : test::Battle {
	static constexpr server::Item threads{99, 225010002}, tokens{99, 226100001}; // for the workbench, and for the stars
	server::Player &lord() { return *server().player("player"); }
	engine::Point middleOf(const char *button)
	{
		engine::Ref<engine::Node> node = actor().find(button);
		EXPECT_TRUE(node) << button;
		engine::Size size = node ? node->getContentSize() : engine::Size();
		return node ? node->toWorld({size.width / 2, size.height / 2}) : engine::Point();
	}
	void tapTwice(const char *button, double apart) // from lifting to landing
	{
		engine::Point at = middleOf(button);
		actor().tap(at);
		wait(apart);
		actor().tap(at);
		wait(2);
	}
	void keepTapping(engine::Point at, int times, double apart)
	{
		for (int i = 0; i < times; i++, wait(apart))
			actor().tap(at + engine::Point{i % 2 * 40.0, 0}); // a thumb strays
	}
	void openWorkbench()
	{
		actor().find("BagView/nodeTag")->as<commonTagNode>()->changeCurrentTag(ItemDef::BagCategory::Synthesis);
	}
	int cardsTurned()
	{
		int count = 0;
		for (const auto &card : ctrl<ActivityBoardCtrl>().getBoardData(ActivityEnum::VAMPIRE).squareDataList)
			count += card.state == BoardStateEnum::REWARDED;
		return count;
	}
};

TEST_F(SecondTapTest, NothingIsSpentOrSentInAScreenThatHasJustOpened)
{
	logIn();
	auto stamina = [] { return ctrl<AllianceBossCtrl>().getStamina(); };
	int before = stamina(), turned = cardsTurned();
	for (double apart : {0.0, 0.1, 0.2}) {
		SCOPED_TRACE(apart);
		gUIMgr->show("AllianceBossDetailView");
		wait(1);
		tapTwice("AllianceBossDetailView/btnChallenge", apart);
		EXPECT_TRUE(isShown("AllianceBossSelectView")) << "he chooses his team";
		EXPECT_EQ(stamina(), before);
		gUIMgr->navigateBack(2);
		wait(1);

		gUIMgr->show("DiplomacyMainView");
		wait(1);
		tapTwice("diplomacyCarriageItem1/btnChooseHero", apart);
		EXPECT_TRUE(isShown("ChooseMinister")) << "he chooses who shall go";
		EXPECT_EQ(ctrl<DiplomacyCtrl>().getDiplomacyQueueStatus(1), DiplomacyCtrl::DiplomacyStatus::READY);
		gUIMgr->navigateBack(2);
		wait(1);

		tapTwice("btnSystem62", apart);
		EXPECT_TRUE(isShown("MonthlyVampireMainView/btnCard"));
		EXPECT_EQ(cardsTurned(), turned);
		gUIMgr->navigateBack();
		wait(1);
	}
}

// Rows move up, and their nodes show somebody else.
TEST_F(SecondTapTest, AnotherRowsButtonIsNotTappedUnseen)
{
	logIn();
	for (double apart : {0.0, 0.1, 0.2, 0.3}) {
		SCOPED_TRACE(apart);
		lord().state("friends").set("applies", Value::list({11, 12, 13}));
		gUIMgr->showBox("FriendApplyView");
		wait(1);
		tapTwice("FriendApplyView/btnIgnore", apart);
		EXPECT_EQ(lord().state("friends")["applies"].size(), 2u);
		gUIMgr->navigateBack();
		wait(1);
	}
}

// Whoever collects goes down the list, but only as far as there is something. "Go" comes next, for who keeps trying.
TEST_F(SecondTapTest, WhoCollectsDownAListLosesNoTapAndIsNotLedAwayUnseen)
{
	logIn();
	ASSERT_EQ(server::obey(server(), "finishCycleQuestList {questIDs = {5101, 5102, 5103, 5104, 5105, 5106}}"), "");
	gUIMgr->show("MultipleTaskView", Value(3));
	wait(1);
	constexpr engine::Point firstRow{530, 642};
	auto tapOn = [&](int times, double apart) { // from lifting to landing
		for (int i = 0; i < times; i++, wait(apart))
			actor().tap(firstRow);
	};
	tapOn(12, 0.1); // every other one meets a row that is leaving
	EXPECT_FALSE(isShown("scrollViewDailyTask/btnReceive"));
	tapOn(4, 0.1);
	EXPECT_EQ(gUIMgr->getStackTop()->_name, "MultipleTaskView");
	tapOn(2, 0.6);
	EXPECT_NE(gUIMgr->getStackTop()->_name, "MultipleTaskView");
}

// Three taps for three screens, though one has a button of its own for it; and three levels.
TEST_F(SecondTapTest, QuickTapsOnWhatSomebodyKnowsAllCount)
{
	logIn();
	for (double apart : {0.15, 0.3}) {
		SCOPED_TRACE(apart);
		for (const char *screen : {"AllianceMainView", "CouncilMainView", "CouncilOverviewView"}) {
			gUIMgr->show(screen);
			wait(1);
		}
		engine::Point back = middleOf("btnBack");
		for (int i = 0; i < 3; i++, wait(apart))
			actor().tap(back);
		EXPECT_EQ(gUIMgr->getStackTop()->_name, "MainCityView");
	}
	gUIMgr->showBox("HeroHandbookDetail", Value::table({{"heroID", 200100001}}));
	wait(1);
	engine::Point more = middleOf("btnLevelUp");
	for (int i = 0; i < 3; i++)
		actor().tap(more);
	wait(1);
	EXPECT_EQ(text("HeroHandbookDetail/labLevel"), "Level 23 of 35");
}

// The box that offers more has its button where no tap on a banner lands.
TEST_F(SecondTapTest, WhoCollectsAllThereIsSpendsNothing)
{
	logIn();
	gUIMgr->show("CollectView");
	wait(1);
	engine::Point banner = middleOf("imgPaper02/btnPaper");
	constexpr server::Item warrants{99, 226070001};
	int64_t before = lord().count(warrants);
	ASSERT_GT(before, 0);
	const std::vector<engine::Point> fingers[] = {
		{banner},
		{banner, banner + engine::Point{35, 0}},                                     // one that drifts
		{middleOf("imgPaper01/btnPaper"), banner, middleOf("imgPaper03/btnPaper")}}; // all in turn
	for (auto &places : fingers)
		for (double apart : {0.4, 1.5})
			for (int round = 0; round < 13; round++)
				for (engine::Point place : places) {
					actor().tap(place);
					wait(apart);
				}
	EXPECT_EQ(lord().count(warrants), before);
	if (isShown("CommonItemUseView"))
		tapBeside();
	for (const Value &one : lord().state("collectSync")["collects"].items())
		EXPECT_EQ(one["times"], 0);
	actor().tap(banner);
	wait(1);
	EXPECT_TRUE(isShown("CommonItemUseView"));
	EXPECT_GT(middleOf("btnUse").y, middleOf("imgPaper02/btnPaper").y + 215) << "above the banners";
}

// The bar's tabs, 0.1 seconds apart: pages take the bar away with them, and the next one brings it back.
TEST_F(SecondTapTest, TheLastOfFourTabsCounts)
{
	logIn();
	std::vector<engine::Point> tabs;
	for (const char *name : {"tabCastle", "tabOutside", "tabBattle", "tabHero"}) {
		engine::Ref<engine::Node> tab = actor().find(std::string(name) + "/btnTab");
		tabs.push_back(tab->toWorld({tab->getContentSize().width / 2, tab->getContentSize().height / 2}));
	}
	for (size_t tab : {1, 3, 0, 2})
		actor().tap(tabs[tab]);
	wait(1);
	EXPECT_EQ(gUIMgr->getStackTop()->_name, "ChapterMapView");
}

// What opens under it has a button there that costs something at once. A pause, and he means that button.
TEST_F(SecondTapTest, AThumbThatTapsOnPaysForNothingThatComesUnderIt)
{
	constexpr server::Item gold{.id = ResourceIDEnum::GOLD};
	lord().give({{threads.type, threads.id, 50}});
	logIn();
	for (int hero = 200100006; hero <= 200100012; hero++) // so many that cards lie as low as the box's buttons
		ASSERT_EQ(server::obey(server(), "addhero {level = 20, heroID = " + std::to_string(hero) + "}"), "");
	auto askTheStars = [&] {
		tap("btnFree");
		ASSERT_TRUE(waitFor("GetItemViewNew"));
	};
	const struct {
		const char *screen;
		engine::Point finger;
		server::Item price;
		std::function<void()> begin = [] {};
	} cases[] = {{"HeroListView", {179, 234}, gold},
				 {"BagView", {320, 350}, threads, [&] { openWorkbench(); }},
				 {"CheckInView", {510, 150}, tokens, askTheStars}};
	for (auto &[screen, finger, price, begin] : cases) {
		SCOPED_TRACE(screen);
		gUIMgr->show(screen);
		wait(1);
		begin();
		wait(1);
		int64_t before = lord().count(price);
		keepTapping(finger, 6, 0.4);
		EXPECT_EQ(lord().count(price), before);
		wait(1);
		actor().tap(finger);
		wait(1);
		EXPECT_LT(lord().count(price), before);
		gUIMgr->closeAllExcept("MainCityView");
		wait(1);
	}
}

// One tap draws, and the others are meant for the popup that shows what has come. After a pause he may draw again.
TEST_F(SecondTapTest, WhoTapsAwayWhatWasDrawnDrawsOnce)
{
	constexpr server::Item mugs{.type = 99, .id = 227020002}, spoils{.type = 60, .id = 10060};
	lord().give({{mugs.type, mugs.id, 30}, {spoils.type, spoils.id, 100}});
	logIn();
	Value shelf = Value::table({{"cfg", Value::table({{"tag", 2}})}});
	for (auto &[screen, with, button, price] :
		 {std::tuple("RecruitMainView", Value(), "btnCallMore", mugs), {"HuntHallView", shelf, "btnDraw", spoils}}) {
		SCOPED_TRACE(screen);
		gUIMgr->show(screen, with);
		wait(1);
		engine::Point at = middleOf(button);
		int64_t before = lord().count(price);
		for (int i = 0; i < 8; i++, wait(0.45))
			actor().tap(at);
		EXPECT_EQ(before - lord().count(price), 10);
		wait(1.5);
		actor().tap(at);
		wait(1);
		EXPECT_GT(before - lord().count(price), 10);
		gUIMgr->closeAllExcept("MainCityView");
		wait(1);
	}
}

// He sees the button all the same, and means it with his next tap; not the one beside it, though he has missed that, too.
TEST_F(SecondTapTest, WhoJustMissesAButtonThatPaysIsNotHeldUp)
{
	logIn();
	gUIMgr->showBox("HeroHandbookDetail", Value::table({{"heroID", 200100001}}));
	wait(3);
	engine::Point button = middleOf("btnLevelUp") - engine::Point{110, 0};
	actor().tap(button - engine::Point{0, 52});
	wait(0.5);
	EXPECT_EQ(text("HeroHandbookDetail/labLevel"), "Level 20 of 35");
	actor().tap(button);
	wait(0.4);
	actor().tap(button - engine::Point{40, 0}); // "10 levels"
	wait(1);
	EXPECT_EQ(text("HeroHandbookDetail/labLevel"), "Level 21 of 35");
}

TEST_F(SecondTapTest, WhoHitsTheNumberAboveCraftHasMissedCraft)
{
	logIn();
	gUIMgr->show("BagView");
	wait(1);
	openWorkbench();
	wait(1);
	actor().tap({320, 350});
	wait(3);
	int64_t before = lord().count(threads);
	engine::Point craft = middleOf("BagSynthesisView/btnUse");
	actor().tap(craft + engine::Point{0, 60});
	wait(0.4);
	EXPECT_EQ(lord().count(threads), before);
	actor().tap(craft);
	wait(1);
	EXPECT_LT(lord().count(threads), before);
}

TEST_F(SecondTapTest, WhoHitsAButtonHasNotMissedTheDearOneBesideIt)
{
	logIn();
	gUIMgr->show("CheckInView");
	wait(1);
	int64_t before = lord().count(tokens);
	for (int i = 0; i < 10; i++, wait(0.5))
		actor().tap({i % 2 ? 350.0 : 288.0, 186}); // "Ask the stars", and beside it "Ask again"
	EXPECT_EQ(lord().count(tokens), before);
}

TEST_F(SecondTapTest, WhoTapsTheWordDefeatAwayNeitherPaysNorGivesUp)
{
	begin(1000000);
	auto playOn = [&] {
		if (player().isMyTurn())
			player().move();
		wait(0.1);
	};
	for (engine::Point finger : {engine::Point{320, 256}, {320, 150}}) { // where "Revive" comes, and "Cancel"
		ASSERT_TRUE(test::until([&] { return isShown("BattleResultView"); }, playOn));
		int64_t before = ctrl<PlayerResourceCtr>().getDiamond();
		keepTapping(finger, 8, 0.3);
		EXPECT_EQ(ctrl<PlayerResourceCtr>().getDiamond(), before);
		tap("RewardView/btnRevive");
		ASSERT_TRUE(player().waitForTurn());
		EXPECT_LT(ctrl<PlayerResourceCtr>().getDiamond(), before);
	}
	int64_t before = ctrl<PlayerResourceCtr>().getDiamond();
	ASSERT_TRUE(test::until([&] { return isShown("RewardView"); }, playOn)); // the word has gone by itself
	wait(0.75);
	keepTapping({320, 256}, 1, 1);
	EXPECT_EQ(ctrl<PlayerResourceCtr>().getDiamond(), before) << "he has hardly seen the button";
}

TEST_F(SecondTapTest, NobodyPaysAPriceThatHasJustChanged)
{
	logIn();
	constexpr int duel = 920100601, gold = 1;
	server().world().calendar().start(duel);
	server().world().calendar().nextStage(duel);
	wait(1);
	gUIMgr->showBox("AllianceDuelInspireView");
	wait(1);
	int64_t price = ctrl<PlayerResourceCtr>().getDiamond();
	tapTwice("AllianceDuelInspireView/btnPay", 0.1);
	EXPECT_EQ(price - ctrl<PlayerResourceCtr>().getDiamond(), 10);
	tapBeside();

	gUIMgr->show("CompetitionTrophyMainView");
	wait(1);
	tap("btnMatch");
	ASSERT_TRUE(waitFor("CompetitionMatchInfoView"));
	wait(1);
	int64_t before = lord().count({.type = gold});
	server::Item change = server::costs(Value::list({ctrl<competitionCtrl>().getCurLevelCfg()["rematchCost"]})).front();
	tapTwice("btnReplace", 0.2);
	EXPECT_EQ(before - lord().count({.type = gold}), change.count);
	tapTwice("btnChallenge", 0.1);
	EXPECT_TRUE(waitFor("BattleView", 20));
}

// Each blow costs a hero's day.
TEST_F(SecondTapTest, WhoStopsHisHeroesInADuelHasStoppedThem)
{
	logIn();
	int duelID = ctrl<DuelCtrl>().getDailyDuelID();
	gGamePlay->startBattle_Duel(Value::table({{"duelID", duelID}}));
	ASSERT_TRUE(waitFor("DuelBattleView"));
	wait(4);
	tapTwice("btnAutoFight", 0.2);
	ASSERT_TRUE(DuelBattle::current()->isAutoFight());
	tapTwice("btnAutoFight", 0.1);
	wait(4); // the blow that was under way
	int left = ctrl<DuelCtrl>().getDuelCanFightHeroCount(duelID);
	wait(8);
	EXPECT_EQ(ctrl<DuelCtrl>().getDuelCanFightHeroCount(duelID), left);
}

TEST_F(SecondTapTest, AThingTakenOutInABattleIsOffered)
{
	begin(15000);
	tapTwice("battleItemContainer/itemBtn", 0.1);
	EXPECT_TRUE(isShown("btnUse"));
}

TEST_F(SecondTapTest, ATrackOfThePassIsBoughtOnce)
{
	logIn();
	gUIMgr->show("ActivityBattlePassView");
	wait(1);
	for (const char *track : {"btnJunior", "btnSenior"}) {
		int64_t before = lord().hasDone(server::DeedEnum::GOODS_BOUGHT);
		tapTwice(track, 0.1);
		wait(4);
		EXPECT_EQ(lord().hasDone(server::DeedEnum::GOODS_BOUGHT), before + 1) << track;
		tapBeside(); // what it brought
		wait(1);
	}
}

// Quick taps are many to a screen that stays, but each line of a story is new.
TEST_F(SecondTapTest, NoLineOfAStoryIsPassedUnread)
{
	logIn();
	constexpr int firstDay = 1001;
	gGameGuide->startPlot(firstDay);
	ASSERT_TRUE(waitFor("gamePlotView/labText"));
	wait(1);
	EXPECT_EQ(text("gamePlotView/labText").substr(0, 7), "At last");
	tapTwice("gamePlotView/btnStep", 0.1);
	EXPECT_EQ(text("gamePlotView/labText").substr(0, 10), "Then let's");
}

// A tap anywhere says that he has read them.
TEST_F(SecondTapTest, WhatAGuidesWordsHaveLainOnIsNotTapped)
{
	logIn();
	Value words = Value::list({Value::table({{"on", "MainCityView"}, {"text", "guide_collected"}})});
	gUIMgr->show<GuideView>({words}, UIType::Guide);
	wait(1);
	ASSERT_TRUE(isShown("GuideView/labTalk"));
	tapTwice("tabHero/btnTab", 0.1);
	EXPECT_FALSE(isShown("GuideView/labTalk"));
	EXPECT_EQ(gUIMgr->getStackTop()->_name, "MainCityView");
	tap("tabHero/btnTab");
	wait(1);
	EXPECT_EQ(gUIMgr->getStackTop()->_name, "HeroListView");
}
