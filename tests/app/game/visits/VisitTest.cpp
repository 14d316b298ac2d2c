#include "app/common/read/peopleRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/effects/GlobalAniMgr.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/UIContext.h"
#include "app/game/gameFlow/ctrl/ctrlModule/beauty/BeautyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/beauty/BeautyFamilyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/PlayerBagCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/gameFlow/gameFlow.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "app/game/visits/levelProgress.h"
#include "app/play/Samples.h"
#include "server/ResourceEnum.h"
#include "support/Game.h"

using namespace game;

namespace {

struct VisitTest : test::Game {
	void enter()
	{
		logIn();
		tap("btnVisit");
		wait(2);
	}
	// Whatever a visit has to tell, up to what it has brought.
	void hear(const char *result = "VisitOnceRewardView")
	{
		for (int i = 0; i < 40 && !isShown(result); i++) {
			if (isShown("gamePlotView"))
				actor().tap({320, 900});
			wait(0.5);
		}
		ASSERT_TRUE(isShown(result));
	}
	void close(const char *box) // and all that is celebrated after it
	{
		wait(7);
		for (int quiet = 0; quiet < 3; wait(1)) {
			quiet++;
			for (const char *over : {box, "gamePlotView", "PartnerUnlockView", "PrisonerCustodyView", "PartnerTipBackgroundView",
									 "VisitBuildUpView", "GetItemViewNew"})
				if (isShown(over))
					quiet = 0;
			if (isShown("gamePlotView"))
				actor().tap({320, 900});
			else if (isShown("btnNext"))
				tap("btnNext");
			else if (!quiet)
				actor().tap({320, 20});
		}
	}
	void comeBackTomorrow()
	{
		server().pass(86400);
		server().dropAfter(0);
		wait(10);
	}
	engine::Point boxButton(size_t place) // of the week
	{
		const auto &boxes = actor().find("nodeBoxParent")->getChildren();
		return boxes[place]->find("btnRewardBox")->toWorld({28, 35}); // the first one is the template
	}
	server::Player &player() { return *server().player("player"); }
	Value state() { return player().state("visitSync"); }
	int64_t gold() { return player().count({.id = ResourceIDEnum::GOLD}); }
};

} // namespace

TEST_F(VisitTest, AWeekInTheCity)
{
	enter();
	EXPECT_EQ(text("labStamina"), "10/10");
	EXPECT_FALSE(isShown("btnOneTouchSelect")); // a subscription opens it

	// the link is cut while the map shows the way: what the visit has brought is still told, and paid once
	tap("btnSearch");
	wait(1);
	server().dropAfter(0);
	int64_t paid = gold();
	hear();
	wait(4);
	EXPECT_EQ(gold(), paid);
	EXPECT_EQ(state()["stamina"], 9);
	EXPECT_EQ(text("VisitOnceRewardView/labAdd"), "+" + state()["areas"].at(1)["exp"].toText());
	close("VisitOnceRewardView");
	EXPECT_EQ(text("labStamina"), "9/10");
	EXPECT_EQ(text("labelProgress"), "1");

	// a pass opens all visits at a touch, and the week's boxes fill
	ctrl<PlayerBagCtrl>().item_use_req(221100101, 1);
	wait(2);
	tapBeside();
	wait(1);
	tap("btnOneTouchSelect");
	for (int64_t made = 1; made < 40; made += 10) {
		comeBackTomorrow();
		EXPECT_EQ(text("labStamina"), "10/10");
		tap("btnSearch");
		hear("VisitOneKeyRewardView");
		tap("btnSpeedUp");
		close("VisitOneKeyRewardView");
		EXPECT_EQ(text("labelProgress"), std::to_string(made + 10));
		EXPECT_EQ(text("labStamina"), "0/10");
	}
	int64_t summons = player().count({.type = ResourceTypeEnum::ITEM, .id = 226010010});
	actor().tap(boxButton(2));
	wait(2);
	EXPECT_EQ(player().count({.type = ResourceTypeEnum::ITEM, .id = 226010010}), summons + 2);
	tapBeside();
	wait(1);
	EXPECT_FALSE(state()["areas"].at(1)["level"] == 1 && state()["areas"].at(2)["level"] == 1) << "the city prospers";
	EXPECT_GT(player().hasDone(server::DeedEnum::VISIT_MADE), 40);
	comeBackTomorrow(); // it is Monday
	EXPECT_EQ(text("labelProgress"), "0");
}

// Left at any moment, the city stands as if all had been seen.
TEST_F(VisitTest, APresentationMayBeLeft)
{
	enter();
	tap("btnSearch");
	hear();
	wait(3.5); // the area's bar is moving
	tapBeside();
	wait(1);
	for (int i = 0; i < 10 && !isShown("btnSearch"); i++)
		tapBeside();
	EXPECT_EQ(text("labelProgress"), "1");
	EXPECT_NEAR(actor().find("container")->getScale(), 1, 0.01);

	tap("btnSearch");
	wait(3);
	gUIMgr->getByName("VisitMainView")->closePanel();
	wait(3);
	EXPECT_FALSE(isShown("VisitOnceRewardView"));
	EXPECT_FALSE(isShown("gamePlotView"));
	tap("btnVisit");
	wait(2);
	EXPECT_EQ(text("labelProgress"), "2");
	tap("btnSearch");
	hear();
}

// Its wind, its stories and what it would celebrate end with it.
TEST_F(VisitTest, NothingOfAVisitGoesOnAtTheGate)
{
	auto leave = [] { gGameFlowContext->call("reLogin", gGameFlowContext->tabReLogin()); };
	enter();
	tap("btnSearch");
	hear();
	leave();
	ASSERT_TRUE(waitFor("btnStart"));
	EXPECT_EQ(soundAux->getMusicPlayingCount("sound_search_ambient"), 0);

	enter();
	ASSERT_TRUE(Sample::of("VisitOneKeyRewardView").front().open()); // a partner has passed a story's points
	GlobalAniMgr::showMiracleAni(1);
	wait(1);
	leave();
	ASSERT_TRUE(waitFor("btnStart"));
	wait(2);
	EXPECT_FALSE(isShown("gamePlotView"));
	EXPECT_FALSE(gUIMgr->getRoot()->childByName("MiracleShowView"));
	EXPECT_FALSE(gUIContext->hasAnySub());
	enter();
	EXPECT_TRUE(isShown("btnSearch"));
}

TEST_F(VisitTest, WhatGoesWrongCostsNothing)
{
	enter();
	gGameGuide->startTriggerGuide(2090); // to the adventure: it has nothing to say here
	server().add({.request = "visitBuilding", .error = "VISIT_AREA_CLOSED"});
	tap("btnSearch");
	wait(1);
	EXPECT_EQ(text("labStamina"), "10/10");
	tap("btnSearch"); // may be pressed again
	hear();
	close("VisitOnceRewardView");
	gGameGuide->stopTriggerGuide();

	state().set("stamina", 0);
	server().dropAfter(0);
	wait(10);
	EXPECT_TRUE(isShown("bgSupplement"));
	tap("btnSearch"); // summons restore the strength
	wait(0.5);
	EXPECT_TRUE(isShown("CommonItemUseView"));
	tap("CommonItemUseView/btnUse");
	wait(1);
	EXPECT_EQ(text("labStamina"), "10/10"); // as many as there is room for
}

// Somebody is sent to an area, and a criminal is arrested.
TEST_F(VisitTest, PartnersAreMetAndCriminalsCaught)
{
	player().state("visit").set("wanted", Value::list({Value::table({{"id", 7}, {"tid", 1}, {"time", player().now()}})}));
	player().state("visitSync").set("wantedUnlock", true);
	enter();
	tap("btnPartner");
	wait(1);
	server::Item purse{.type = ResourceTypeEnum::GOLD, .id = ResourceIDEnum::GOLD, .count = gold()};
	ASSERT_TRUE(player().pay({purse}));
	wait(0.5);
	tap("btnEncounter");
	wait(1);
	const auto &areas = actor().find("nodeBuildLayout")->getChildren(); // the first one is closed to this partner yet
	EXPECT_TRUE(areas[0]->find("nodeBuildScale")->isGray());
	EXPECT_FALSE(areas[1]->find("nodeBuildScale")->isGray());
	int64_t passes = player().count({.type = ResourceTypeEnum::ITEM, .id = 226060001});
	player().give({purse}); // he has fetched it
	wait(0.5);
	tap("btnBeginVisit");
	hear();
	EXPECT_EQ(state()["stamina"], 10);
	EXPECT_LT(player().count({.type = ResourceTypeEnum::ITEM, .id = 226060001}), passes + 2);
	wait(7);
	ASSERT_TRUE(test::until([&] { return !isShown("VisitOnceRewardView") && !isShown("btnNext"); }, [&] { tapBeside(); }));
	wait(0.4); // until the choice of an area is seen again
	tapBeside();
	tap("btnBack");
	wait(1);

	tap("btnPrisoner");
	wait(1);
	tap("btnUse");
	wait(0.5);
	tap("btnDefine");
	ASSERT_TRUE(waitFor("PrisonerCustodyView"));
	EXPECT_EQ(player().state("prisonSync")["prisoners"].size(), 1u);
	wait(1);
	tap("btnNext");
	wait(1);
	EXPECT_TRUE(isShown("nodeNoPrisoner"));
}

TEST_F(VisitTest, ANewStageAndAFamilyThatHasRisenAreCelebratedAfterTheVisit)
{
	enter();
	int64_t partnerID = 0;
	for (const Beauty &one : ctrl<BeautyCtrl>().getBeautyList())
		if (ctrl<BeautyFamilyCtrl>().hasNewUnlockForShowTip(beautyRead::getBeautyClan(one.partnerID)))
			partnerID = one.partnerID;
	ASSERT_NE(partnerID, 0);
	Value visit = Sample::of("VisitOnceRewardView").front().arguments.clone(), met = visit["visitReward"];
	Value gold = Value::table({{"type", int(ResourceTypeEnum::GOLD)}, {"id", int(ResourceIDEnum::GOLD)}, {"count", 5}});
	met.set("favorList", Value::list());
	met.set("haremIntimateList", Value::list({Value::table({{"partnerID", partnerID},
															{"addIntimate", 5},
															{"intimateOldLv", 1},
															{"intimateNowLv", 2},
															{"relationshipReward", Value::list({gold})}})}));
	gUIMgr->show("VisitOnceRewardView", visit);
	wait(1.4);
	EXPECT_FALSE(isShown("btnNext"));
	for (int i = 0; i < 5 && isShown("VisitOnceRewardView"); i++)
		tapBeside(); // before the partner's bar is there
	for (const char *celebration : {"LevelStageView", "PartnerTipBackgroundView"}) {
		ASSERT_TRUE(waitFor(celebration, 3)) << celebration;
		wait(1);
		tap("btnNext");
		wait(0.1);
	}
}

TEST_F(VisitTest, ADotTellsOfSomebodyWantedUntilThePlayerComes)
{
	logIn();
	EXPECT_FALSE(ctrl<HintCtrl>().hasHint(gHintType::SEARCH_ARRAST));
	Value found = state().clone();
	found.set("lastWanted", 99);
	found.set("wantedUntil", ctrl<TimeCtrl>().getServerTime() - 1); // he has run away already
	server().push("visitChange", found);
	wait(0.5);
	EXPECT_FALSE(ctrl<HintCtrl>().hasHint(gHintType::SEARCH_ARRAST));
	found.set("wantedUntil", ctrl<TimeCtrl>().getServerTime() + 1000);
	server().push("visitChange", found);
	wait(0.5);
	EXPECT_TRUE(ctrl<HintCtrl>().hasHint(gHintType::SEARCH_ARRAST));
	tap("btnVisit");
	wait(2);
	EXPECT_FALSE(ctrl<HintCtrl>().hasHint(gHintType::SEARCH_ARRAST));
	found.set("lastWanted", 100); // the next one, seen from here, runs away by himself
	found.set("wantedUntil", ctrl<TimeCtrl>().getServerTime() + 3);
	server().push("visitChange", found);
	wait(0.5);
	EXPECT_TRUE(isShown("btnPrisoner/nodeHint"));
	wait(4);
	EXPECT_FALSE(isShown("btnPrisoner/nodeHint"));
}

TEST_F(VisitTest, TheGameMayEndWhileABoxFadesOut)
{
	enter();
	tap("btnPartner");
	wait(1);
	tap("btnEncounter");
	wait(1);
	gUIMgr->getByName("VisitAssignView")->closePanel();
	EXPECT_TRUE(isShown("VisitAssignView"));
}

TEST(LevelProgress, GoesBackOverSeveralLevels)
{
	auto needOf = [](int level) { return 10 * level; };
	auto before = [&](LevelProgress now, int64_t gain) {
		LevelProgress was = progressBefore(now, gain, needOf);
		return std::pair(was.level, was.value);
	};
	EXPECT_EQ(before({3, 12}, 5), std::pair(3, int64_t(7)));
	EXPECT_EQ(before({3, 2}, 30), std::pair(1, int64_t(2)));
	EXPECT_EQ(before({2, 2}, 99), std::pair(1, int64_t(0)));
}
