#include "support/BattlePlayer.h"

#include "app/common/gameMessageManager.h"
#include "app/game/battleView/BattleBoss.h"
#include "app/game/battleView/BattleEnemyView.h"

using engine::Value;
using game::BattleDef::ActType;

namespace {

// What the rules tell of units, and what is seen of it.
struct BattleUnitsTest : test::Battle {
	game::BattleEnemy &enemy() { return *view().enemyView->getUnitsList().at(0); }
	game::BattleHero &hero() { return *view().heroView->getUnitsList().at(0); }
	void tell(int kind, const game::BattleChar &unit, Value param = Value::table())
	{
		param.set("target", unit.getIDInfo());
		Value root = Value::table({{"actType", kind}, {"actParam", param}, {"subActions", Value::list()}});
		game::send("MESSAGE_BATTLE_PLAY_ACTION", {{"actionData", root}});
	}
	void buff(int kind, const game::BattleChar &unit, int id)
	{
		tell(kind, unit, Value::table({{"buffID", id}, {"lifeCurrent", 2}, {"lifeCfg", 3}, {"templateInfo", Value::table()}}));
		wait(0.4);
	}
	static int icons(game::BattleChar &unit)
	{
		int count = 0;
		for (auto &icon : unit.buffGroup->node.getChildren())
			count += icon->isVisible();
		return count;
	}
};

} // namespace

TEST_F(BattleUnitsTest, ABuffHasOneIconForAsLongAsItLies)
{
	constexpr int might = 1200121001, burn = 1200522001, cracked = 1210101001;
	begin();
	int before = icons(hero());
	buff(ActType::BUFF_ADD, hero(), burn);
	buff(ActType::BUFF_ADD, hero(), burn); // a second layer
	buff(ActType::BUFF_ADD, hero(), might);
	EXPECT_EQ(icons(hero()), before + 2);
	buff(ActType::BUFF_DESTROY, hero(), burn);
	EXPECT_EQ(icons(hero()), before + 2);
	buff(ActType::BUFF_DESTROY, hero(), burn);
	EXPECT_EQ(icons(hero()), before + 1);
	EXPECT_EQ(hero().buffGroup->getBuffDataList().at(1)["buffID"], might);

	buff(ActType::BUFF_ADD, enemy(), cracked); // has a place of its own
	EXPECT_EQ(icons(enemy()), 0);
	EXPECT_TRUE(enemy().child("nodeBuffSpecial")->isVisible());
}

TEST_F(BattleUnitsTest, WhoFallsIsGoneAndStandsAgainWhenRevived)
{
	begin();
	tell(ActType::HERO_DEAD, enemy());
	tell(ActType::HERO_DEAD, enemy()); // told twice, dies once
	wait(0.3);
	EXPECT_TRUE(enemy().node.isVisible());
	wait(2);
	EXPECT_FALSE(enemy().node.isVisible());
	EXPECT_TRUE(enemy().isDead);
	tell(ActType::HERO_REVIVAL, enemy(), Value::table({{"effect", Value::table({{"HP", 70}, {"healthCurrent", 70}})}}));
	wait(1);
	EXPECT_TRUE(enemy().node.isVisible());
	EXPECT_FALSE(enemy().isDead);
	EXPECT_EQ(enemy().getAttr_healthCurrent(), 70);
	for (const char *part : {"nodeSpineRoot", "nodeMonsterHMP", "bottomColorNode"})
		EXPECT_EQ(enemy().child(part)->getOpacity(), 255) << part;
}

TEST_F(BattleUnitsTest, ANoticeShowsOnceUntilTheNextMoveOfThePlayer)
{
	begin();
	auto texts = [this](const std::string &kind) {
		int count = 0;
		for (auto &text : view().floatTextContainer->getChildren())
			count += text->getName() == "battleText_" + kind;
		return count;
	};
	Value critical = Value::table({{"HP", 500}, {"isCritical", true}});
	enemy().playEffectLabel(critical);
	enemy().playEffectLabel(critical);
	EXPECT_EQ(texts("NOTICE"), 1);
	EXPECT_EQ(texts("CRITICAL"), 2);
	enemy().resetFloatTextNoticeCD();
	enemy().playEffectLabel(critical);
	EXPECT_EQ(texts("NOTICE"), 2);
	wait(2);
	EXPECT_EQ(texts("NOTICE") + texts("CRITICAL"), 0);

	auto kindOf = [this](Value effect, const char *element = "") { return enemy().getPlayEffectLabelParam(effect, element).floatTextType; };
	using Type = game::BattleDef::FloatTextType;
	EXPECT_EQ(kindOf(Value::table({{"isDodge", true}, {"isHitWeakPoint", true}})), Type::DODGE_HIT);
	EXPECT_EQ(kindOf(Value::table({{"HP", 5}, {"isHitWeakPoint", true}})), Type::CRITICAL);
	EXPECT_EQ(kindOf(Value::table({{"HP", 5}, {"isCritical", true}}), "flame"), Type::HERO_MISS); // no hero of that element
	EXPECT_EQ(kindOf(Value::table({{"HP", 5}, {"isShield", true}, {"isBuff", true}})), Type::SHIELD);
}
