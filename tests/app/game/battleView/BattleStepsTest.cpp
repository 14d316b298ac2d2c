#include "support/BattlePlayer.h"

#include "app/common/tabMachine/g_t.h"
#include "app/game/battleView/BattlePreprocess.h"
#include "app/game/battleView/BattleUtil.h"

using engine::Value;
using game::BattleDef::ActType, game::BattleDef::FlowControl;

namespace {

struct BattleStepsTest : test::Battle {
	static Value node(int kind, const Value &param, const Value &children = {})
	{
		return Value::table({{"actType", kind}, {"actParam", param}, {"subActions", children}});
	}
};

} // namespace

TEST_F(BattleStepsTest, ABossIsAnnouncedAndWhoeverWantsATimeInItGetsIt)
{
	logIn();
	Value waves = game::gConfig->getServerConfig("battle_section", 902010005, true)["waves"];
	waves.set(1, waves.at(3));
	bool isHeld = false;
	game::gBattleMgr->call("guide", game::BattleUtil::tabFlowControlAppend(FlowControl::Before_WaveBegan_UnitJoinIn,
																		   game::flow([&](game::Context &) -> game::Flow<> {
																			   isHeld = true;
																			   co_await game::g_t::delay(1);
																			   isHeld = false;
																		   })));
	ASSERT_TRUE(player().begin(902010005));
	ASSERT_TRUE(waitFor("BattleNoticeView"));
	ASSERT_TRUE(waitFor("BossAppearView"));
	EXPECT_EQ(text("labHeroName"), "THE HOLLOW KING");
	for (int i = 0; i < 50 && !isHeld; i++)
		wait(0.1);
	EXPECT_TRUE(isHeld);
	EXPECT_FALSE(isShown("BossAppearView"));
	EXPECT_TRUE(player().waitForTurn());
	EXPECT_FALSE(isHeld);
}

TEST_F(BattleStepsTest, WhatIsAnnouncedKeepsTheBattlesPaceAndEndsWithIt)
{
	logIn();
	Value waves = game::gConfig->getServerConfig("battle_section", 902010005, true)["waves"];
	waves.set(1, waves.at(3));
	auto secondsOf = [this](const char *screen) {
		double seconds = 0;
		for (; isShown(screen) && seconds < 5; seconds += 0.05)
			wait(0.05);
		return seconds;
	};
	ASSERT_TRUE(player().begin(902010005));
	game::GameBattle::current()->setBattleTimeScale(3);
	ASSERT_TRUE(waitFor("BattleNoticeView"));
	EXPECT_LT(secondsOf("BattleNoticeView"), 0.7);
	ASSERT_TRUE(waitFor("BossAppearView"));
	EXPECT_LT(secondsOf("BossAppearView"), 1.1);

	for (const char *screen : {"BattleNoticeView", "BossAppearView"}) // he gives up while it is shown, or is called away
		for (bool isCalledAway : {false, true}) {
			ASSERT_TRUE(player().begin(902010005));
			ASSERT_TRUE(waitFor(screen));
			isCalledAway ? game::gGamePlay->stopBattle() : game::GameBattle::current()->startFleeBattle();
			wait(0.5);
			EXPECT_FALSE(isShown(screen)) << isCalledAway;
		}
}

TEST_F(BattleStepsTest, TheStateIsAheadOfThePictures)
{
	begin();
	game::BattlePreprocess preprocess;
	preprocess.setBattleView(game::gBattleMgr->battleView());

	Value enemy = Value::table({{"battleSide", game::BattleDef::BattleSide::DEFENDER}, {"uniqueID", 1}});
	auto blow = [&] { return node(ActType::SKILL_ATTACKED, Value::table({{"target", enemy}})); };
	Value first = blow(), second = blow();
	preprocess.preprocess(node(ActType::SKILL_ATTACK, Value::table(), Value::list({first, second})));
	EXPECT_FALSE(first["actParam"]["preprocessFlag_ignoreMissEffectLabel"]);
	EXPECT_TRUE(second["actParam"]["preprocessFlag_ignoreMissEffectLabel"]);

	preprocess.preprocess(node(ActType::GEM_FILL_AFTER_DESTRUCT, Value::table({{"nextBoom", true}})));
	Value next = node(ActType::ELIMINATE_ATTACK, Value::table()), after = node(ActType::ELIMINATE_ATTACK, Value::table());
	preprocess.preprocess(next);
	preprocess.preprocess(after);
	EXPECT_TRUE(next["actParam"]["flag_GEM_FILL_AFTER_DESTRUCT"]);
	EXPECT_FALSE(after["actParam"]["flag_GEM_FILL_AFTER_DESTRUCT"]);

	EXPECT_FALSE(game::gBattleMgr->battleState.getBattleCountEnd(1));
	preprocess.preprocess(node(ActType::BATTLE_END, Value::table({{"battleCount", 1}})));
	EXPECT_TRUE(game::gBattleMgr->battleState.getBattleCountEnd(1));
	EXPECT_EQ(view().battleCount, 1);
}
