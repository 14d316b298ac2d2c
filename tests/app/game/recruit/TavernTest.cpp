/*
 * Calls heroes at the recruiting screen, breaks the link in the middle and checks that the call is
 * neither lost nor booked twice. Two further cases look at the table with which the screen opens,
 * and at what is left of it when nobody is missing any more. Shards and heroes go straight into
 * the server's record. Where they are given after the login, the link is dropped, so that the game
 * learns of them when it connects again.
 */
#include "app/common/ui/UIMgr.h"
#include "app/constdef/HintDef.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/SummonCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "server/ResourceEnum.h"
#include "support/Game.h"

using namespace game;

namespace {

struct TavernTest : test::Game {
	static constexpr server::Item token{ResourceTypeEnum::ITEM, 227020002, 1};
	server::Player &lord() { return *server().player("player"); }
	int64_t calls() { return lord().state("recruitSync")["calls"].toWhole(); }
	bool hasDot() { return ctrl<HintCtrl>().hasHint(gHintType::RECRUIT); }
	// The first tap shows everything that was drawn. If the view is still open after that, a
	// second one closes it, so the helper works for either number of taps.
	void seeWhatCame()
	{
		ASSERT_TRUE(waitFor("SummonDrawingView"));
		wait(1);
		tap("SummonDrawingView/btnGround"); // the rest at once
		wait(0.6);
		if (isShown("SummonDrawingView"))
			tap("SummonDrawingView/btnGround");
		wait(0.6);
		EXPECT_FALSE(isShown("SummonDrawingView"));
	}
};

} // namespace

TEST_F(TavernTest, AHeroIsCalledAndWelcomedThoughTheLinkBreaks)
{
	constexpr int64_t ignacesShard = 223010006;
	constexpr int ignace = 200100006;
	lord().give({{token.type, token.id, 1}, {ResourceTypeEnum::ITEM, ignacesShard, 1}});
	logIn();
	EXPECT_TRUE(hasDot());
	tap("btnRecruit");
	ASSERT_TRUE(waitFor("RecruitMainView"));
	wait(1);
	EXPECT_EQ(text("RecruitMainView/labName"), "Ignace") << "who lacks fewest shards";
	tap("btnCall");
	seeWhatCame();
	EXPECT_FALSE(hasDot());

	server().add({.request = "recruitCall", .late = 60}); // heard, but never answered
	tap("btnCall");
	wait(1);
	server().dropAfter(0);
	wait(12);
	seeWhatCame(); // all the same
	// One call was free and the other took the only token. Two calls and no token left mean that
	// the one cut off by the link was booked exactly once.
	EXPECT_EQ(calls(), 2);
	EXPECT_EQ(lord().count(token), 0);
	tap("btnCall");
	wait(1);
	EXPECT_TRUE(isShown("TipsMainViews"));
	gUIMgr->closeByName("TipsMainViews", true);

	lord().give({{ResourceTypeEnum::ITEM, ignacesShard, 20}});
	server().dropAfter(0); // as if the shop had brought them
	wait(12);
	EXPECT_TRUE(hasDot());
	tap("btnWelcome");
	ASSERT_TRUE(waitFor("GetHeroView"));
	EXPECT_TRUE(lord().lord().hero(ignace));
	wait(2);
	tapBeside();
	wait(1);
	// Once he is welcomed he needs no shards, so the screen has to move on to another hero.
	EXPECT_NE(text("RecruitMainView/labName"), "Ignace");
}

TEST_F(TavernTest, ItOpensAtTheTableWhereAHeroWaits)
{
	// The shards belong to a hero of table 2, and the case never chooses a table. btnWelcome is
	// there only if the screen has turned to that table by itself.
	lord().give({{ResourceTypeEnum::ITEM, ctrl<SummonCtrl>().getHeroes(2)[0].shardID, 20}});
	logIn();
	tap("btnRecruit");
	ASSERT_TRUE(waitFor("RecruitMainView"));
	wait(1);
	EXPECT_TRUE(isShown("RecruitMainView/btnWelcome"));
}

TEST_F(TavernTest, TheAcademyLeadsThereAsLongAsSomebodyIsMissing)
{
	for (const HeroShards &one : ctrl<SummonCtrl>().getHeroes(1))
		lord().give({{ResourceTypeEnum::HERO, one.heroID, 1}});
	// Marks today's free call as taken, so that it plays no part here.
	lord().state("recruitSync").set("freeDay", server().world().today());
	logIn();
	gUIMgr->showBox("AcademyOneTouchView"); // with nobody who could learn
	wait(1);
	tap("AcademyOneTouchView/btnGo");
	ASSERT_TRUE(waitFor("RecruitMainView"));
	wait(1);
	EXPECT_FALSE(isShown("AcademyOneTouchView"));
	EXPECT_TRUE(isShown("RecruitMainView/btnCall")) << "at the other table";
	gUIMgr->navigateBack();
	wait(1);
	// With the heroes of table 1 given above, this completes both tables. Then there is nobody to
	// call, and the button has to go as well.
	for (const HeroShards &one : ctrl<SummonCtrl>().getHeroes(2))
		lord().give({{ResourceTypeEnum::HERO, one.heroID, 1}});
	server().dropAfter(0);
	wait(12);
	EXPECT_FALSE(ctrl<SummonCtrl>().hasHeroesToFind());
	tap("btnRecruit");
	ASSERT_TRUE(waitFor("RecruitMainView"));
	wait(1);
	EXPECT_TRUE(isShown("RecruitMainView/nodeNobody"));
	EXPECT_FALSE(isShown("RecruitMainView/btnCall"));
}
