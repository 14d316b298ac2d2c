#include "app/game/battleView/BattleGuide.h"

#include "app/game/battleView/BattleCasting.h"
#include "app/game/battleView/BattleScene.h"
#include "app/game/battleView/units/BattleEnemyView.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/ctrl/ctrlModule/guide/guideCtrl.h"
#include "server/ResourceEnum.h"
#include "support/BattlePlayer.h"

using engine::Value;

namespace {

struct BattleGuideTest : test::Battle {
	engine::Ref<engine::Node> node(const char *name) { return view().node.find(name); }
	void hurtAfterOtherGuides()
	{
		Value finished = server().player("player")->state("guideSync").clone();
		finished.set("guideIDs", Value::list({1001, 1002, 2023, 2039, 3001}));
		server().push("guideSync", finished);
		wait(0.2);
		player().set(false, "healthCurrent", 1);
		wait(0.2);
		view().onWaitInput();
	}
};

} // namespace

TEST_F(BattleGuideTest, ANewcomerIsShownHisMovesUntilHeMakesThem)
{
	begin(3000);
	view().guide->startLessons();
	wait(0.5);
	EXPECT_TRUE(isShown("maskGuide"));
	ASSERT_TRUE(isShown("animationFinger"));
	engine::Point at = node("animationFinger")->getPosition();
	wait(0.9);
	EXPECT_NE(node("animationFinger")->getPosition(), at); // it drags
	player().move();
	wait(0.5);
	EXPECT_FALSE(isShown("maskGuide"));
	EXPECT_FALSE(isShown("animationFinger"));
	for (int lesson = 2; lesson <= 3; lesson++) {
		ASSERT_TRUE(player().waitForTurn());
		wait(0.5);
		if (lesson == 2) { // which element is strong against which comes first
			EXPECT_TRUE(isShown("RestrainView"));
			EXPECT_FALSE(isShown("btnExplain"));
			tapBeside();
			wait(2);
			EXPECT_TRUE(isShown("btnExplain"));
		}
		EXPECT_TRUE(isShown("animationFinger")) << "lesson " << lesson;
		if (!player().cast())
			player().move();
		wait(0.2);
	}
	ASSERT_TRUE(player().waitForTurn());
	wait(1);
	EXPECT_FALSE(isShown("animationFinger"));
}

TEST_F(BattleGuideTest, ANewcomersFirstSkillHasATargetWithoutAMark)
{
	begin(15000);
	auto &hero = *view().heroView->getUnitsList().at(0);
	auto &enemy = *view().enemyView->getUnitsList().at(0);
	hero.changeTo_MP(hero.getProperty("manaMax"));
	view().guide->startLessons();
	wait(0.5);
	EXPECT_EQ(view().casting->getSelectedEnemyIDInfo(), enemy.getIDInfo());
	EXPECT_FALSE(isShown("bgSelect"));
	EXPECT_FALSE(isShown("btnCancelSelect"));
	actor().tap(enemy.node.toWorld({0, 50})); // he chooses it himself
	EXPECT_TRUE(isShown("bgSelect"));
}

TEST_F(BattleGuideTest, WhoeverIsHurtForTheFirstTimeIsShownHowToHeal)
{
	begin(15000);
	auto draughts = [this] { return server().player("player")->count({.type = game::ResourceTypeEnum::ITEM, .id = 222010007}); };
	int64_t before = draughts();
	hurtAfterOtherGuides();
	ASSERT_TRUE(waitFor("GuideView/animationFinger", 3));
	actor().tap(actor().find("GuideView/animationFinger")->toWorld({}));
	wait(0.5);
	actor().tap(actor().find("GuideView/animationFinger")->toWorld({}));
	wait(2);
	EXPECT_EQ(draughts(), before - 1);
	EXPECT_FALSE(isShown("GuideView"));
	EXPECT_FALSE(game::gGameGuide->hasGuide());
}

TEST_F(BattleGuideTest, WhoDoesNotWantToHealIsNotAskedInTheNextBattle)
{
	begin(15000);
	hurtAfterOtherGuides();
	ASSERT_TRUE(waitFor("GuideView/animationFinger", 3));
	game::ctrl<game::guideCtrl>().onlyRemind(2036); // which gave way
	view().guide->onGameOver();
	EXPECT_FALSE(game::gGameGuide->hasGuide());
	EXPECT_TRUE(game::gGameGuide->hasMildGuide());
	view().onWaitInput();
	EXPECT_FALSE(game::gGameGuide->hasGuide());
}

TEST_F(BattleGuideTest, WhereNoItemIsAllowedNobodyIsShownHowToHeal)
{
	changeRows("battle_section", [](Value stage) { stage.set("isItemBan", 1); });
	begin(15000);
	hurtAfterOtherGuides();
	EXPECT_FALSE(game::gGameGuide->hasGuide());
}

TEST_F(BattleGuideTest, GuidesPointToThingsAndToWhomTheyAreFor)
{
	begin(15000);
	constexpr int frostStone = 222010013, notCarried = 222010012;
	auto &guide = *view().guide;
	EXPECT_FALSE(guide.checkIsCarryingBattleItem(notCarried));
	auto button = guide.getTarget("battleItem:" + std::to_string(frostStone));
	ASSERT_TRUE(button);
	EXPECT_FALSE(guide.getTarget("battleTarget:defender:1")); // nobody is asked yet
	actor().tap(button->toWorld({20, 20}));
	wait(0.5);
	EXPECT_TRUE(guide.getTarget("battleTarget:defender:1"));
	EXPECT_FALSE(guide.getTarget("battleTarget:attacker:1"));

	guide.brightenGem(1, 1);
	guide.brightenGem(1, 2);
	auto isLit = [this](int col) { return view().gemBoardView->getGemNodeByRC(1, col)->node.getGroupID() != 0; };
	guide.cancelBrightenGem(1, 1);
	EXPECT_FALSE(isLit(1));
	EXPECT_TRUE(isLit(2));
	EXPECT_TRUE(isShown("maskGuide"));
	guide.cancelBrighten();
	EXPECT_FALSE(isLit(2));
}

TEST_F(BattleGuideTest, OfSeveralCoversTheDarkestIsSeenAndEachGoesToItsEnd)
{
	begin(15000);
	auto &host = *game::GameBattle::current();
	auto cover = [&](double seconds, double alpha) {
		host.callOnBattleWave("cover", view().scene->tabPlayBlack(0, seconds, 0.1, alpha));
	};
	cover(1, 0.4);
	cover(0.4, 0.8);
	wait(0.1);
	EXPECT_NEAR(node("imgBlack")->getOpacity(), 0.8 * 255, 1);
	host.getTabContextOfBattleWave()->stop(); // the last enemy has fallen
	wait(0.6);
	EXPECT_NEAR(node("imgBlack")->getOpacity(), 0.4 * 255, 1);
	wait(0.7);
	EXPECT_FALSE(isShown("imgBlack"));
}

TEST_F(BattleGuideTest, TheDarkComesAndGoesNoFasterInAFastBattle)
{
	begin(15000);
	game::gBattleMgr->enableBattleSpeedUp(true);
	game::GameBattle::current()->callOnBattleWave("cover", view().scene->tabPlayBlack(0.4, 0.3, 0.4, 0.8));
	wait(0.2);
	EXPECT_NEAR(node("imgBlack")->getOpacity(), 0.4 * 255, 40);
	wait(0.5);
	EXPECT_NEAR(node("imgBlack")->getOpacity(), 0.4 * 255, 40);
	wait(0.4);
	EXPECT_FALSE(isShown("imgBlack"));
}
