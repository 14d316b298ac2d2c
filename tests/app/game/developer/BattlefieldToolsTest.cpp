/*
 * Presses the developer panel's battle buttons while a battle is running, then looks at the field,
 * the buffs, the zone timings and the log for what they leave behind. The fixture's helper waits
 * half a second after a press, so that the effect is there before it is checked. Several buttons
 * are switches, so the state left by one press decides what the next one does.
 */
#include "app/game/battleView/units/BattleEnemyView.h"
#include "app/game/commonView/stages/NoviceTrainConfig.h"
#include "engine/base/Zones.h"
#include "engine/draw/Sprite.h"
#include "engine/widget/EditBox.h"
#include "support/BattlePlayer.h"
#include "support/PanelButtons.h"

namespace {

struct BattlefieldToolsTest : test::Battle {
	void press(const std::string &title)
	{
		test::pressPanelButton(game::developer::CheatGroup::programmers, title);
		wait(0.5);
	}
};

} // namespace

TEST_F(BattlefieldToolsTest, WhatTheyDrawOverABattleGoesAgain)
{
	begin();
	auto gem = view().gemBoardView->getGemNodeByRC(1, 1);
	// The first round switches the five on, the second switches them off. The last of them runs
	// the other way round: it hides the gem while the others draw something.
	for (bool isShown : {true, false}) {
		for (const char *title : {"敌人站位网格", "单位受击点", "飘字区域", "宝石编号", "隐藏/显示宝石"})
			press(title);
		EXPECT_EQ(bool(view().contentNode->childByName("debugNode")), isShown);
		EXPECT_EQ(bool(view().contentNode->childByName("debugHitPoints")), isShown);
		EXPECT_EQ(bool(view().contentNode->childByName("floatTextAreas")), isShown);
		EXPECT_EQ(bool(gem->node.childByName("labelUIRC")), isShown);
		EXPECT_EQ(gem->node.isVisible(), !isShown);
	}
	press("点击查看宝石");
	tap(gem->node.getName());
	EXPECT_NE(text("PromptStationTip").find("(1,1)"), std::string::npos);
	press("点击查看宝石");
	press("能量轨迹");
	press("所有列光效");
	press("全体添加buff");
	EXPECT_GE(view().enemyView->getUnitsList().at(0)->buffGroup->getBuffDataList().size(), 13);
	for (bool isShown : {true, false}) {
		press("buff起点");
		EXPECT_EQ(view().enemyView->getUnitsList().at(0)->buffGroup->getIsDebug(), isShown);
	}
	press("宝石攻击元素图标");
	// Measuring has to be on before the battle plays on, or the count below stays at 0. The second
	// press must leave it off.
	press("显示帧率");  // which measures, too
	player().playOn(1); // and the battle goes on
	EXPECT_GT(engine::zones().times["BattlePlayer:PlayAction"].count, 0);
	press("显示帧率");
	EXPECT_FALSE(engine::zones().isOn);
	EXPECT_TRUE(player().waitForTurn());
	// The name has to match the sprite's own spelling letter for letter, or the search finds
	// nothing.
	auto flown = view().gemBoardView->effectContainer->find<engine::Sprite>("addtionNode");
	ASSERT_TRUE(flown);
	EXPECT_TRUE(flown->getSpriteFrame()->name.starts_with("icon_camp_")) << flown->getSpriteFrame()->name;
	engine::zones().isOn = true; // without the window, which begins anew each second
	player().playOn(1);
	EXPECT_TRUE(player().waitForTurn());
	engine::zones().isOn = false;
	// The counts are read after measuring has been switched off, so switching off must not clear
	// them.
	for (const char *action : {"BattleActionRoundBegin", "BattleActionGemAttack", "BattleActionEffectHit"})
		EXPECT_GT(engine::zones().times[action].count, 0) << action;
	press("打印战斗数据");
	EXPECT_NE(lines().back().find("units = {attacker = "), std::string::npos);
}

TEST_F(BattlefieldToolsTest, ATrainingMayBePassedQuickly)
{
	logIn();
	test::pressPanelButton(game::developer::CheatGroup::testers, "新手训练快速通关");
	game::NoviceTrainConfig::startNoviceTrainGuide(1);
	ASSERT_TRUE(waitFor("BattleView"));
	// Ends as soon as the battle does. One that hangs is given up after 120 waits of a second each
	// and fails below.
	for (int i = 0; i < 120 && game::gBattleMgr->isBattleRunning(); i++)
		wait(1);
	EXPECT_FALSE(game::gBattleMgr->isBattleRunning()) << "nobody touches anything";
}

TEST_F(BattlefieldToolsTest, ASkillIsSeenAsAnyEffect)
{
	begin();
	press("技能特效名单");
	auto field = actor().find("testSkillScripts/editBox");
	ASSERT_TRUE(field);
	static_cast<engine::EditBox &>(*field).setString("effect_skill01_hero_10020");
	tap("testSkillScripts/btnSkill");
	EXPECT_EQ(text("testSkillScripts/labContent"), "previewSkillActionEfxResID = effect_skill01_hero_10020");
	tap("testSkillScripts/btnBack");
}
