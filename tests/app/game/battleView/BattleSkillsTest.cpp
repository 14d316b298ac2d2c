#include "support/BattlePlayer.h"
#include "support/Complaints.h"

#include "app/common/gameMessageManager.h"
#include "app/game/battleView/skills/SkillAction.h"
#include "app/game/battleView/units/BattleEnemyView.h"

using engine::Value;
using game::BattleDef::ActType;

namespace {

// A skill of the first hero on the first enemy: when is it hit, and is all light gone in the end?
struct BattleSkillsTest : test::Battle {
	game::BattleEnemy &enemy() { return *view().enemyView->getUnitsList().at(0); }
	static Value node(int kind, const Value &param, const Value &children = Value::list())
	{
		return Value::table({{"actType", kind}, {"actParam", param}, {"subActions", children}});
	}
	static bool isDark() { return game::gBattleMgr->battleView()->child("imgBlack")->isVisible(); }
	void buffActs(int buffID) // of the first hero, on the first enemy
	{
		Value caster = view().heroView->getUnitsList().at(0)->getIDInfo(), target = enemy().getIDInfo();
		target.set("targetIndex", 1);
		Value attacked = node(ActType::BUFF_ATTACKED, Value::table({{"target", target}, {"isHit", true}}));
		Value param = Value::table({{"caster", caster}, {"buffID", buffID}, {"targets", Value::list({target})}});
		Value attack = node(ActType::BUFF_ATTACK, param, Value::list({attacked}));
		Value group =
			node(ActType::BUFF_TRIGGER_GROUP, Value::table({{"caster", caster}, {"buffID", buffID}}), Value::list({attack}));
		game::send("MESSAGE_BATTLE_PLAY_ACTION", {{"actionData", group}});
	}
	void strike(int skillID, int damage, int skillGroupID = 11900101)
	{
		Value caster = view().heroView->getUnitsList().at(0)->getIDInfo(), target = enemy().getIDInfo();
		target.set("targetIndex", 1);
		Value effect = Value::table({{"hpChange", -damage}, {"HP", damage}, {"isHit", true}});
		Value harm = node(ActType::EFFECT_DAMAGE, Value::table({{"target", target}, {"effect", effect}}));
		Value hit = node(ActType::EFFECT_HIT, Value::table({{"target", target}}), Value::list({harm}));
		Value attacked = node(ActType::SKILL_ATTACKED, Value::table({{"target", target}, {"isHit", true}}), Value::list({hit}));
		Value param = Value::table({{"caster", caster}, {"skillID", skillID}, {"targets", Value::list({target})}});
		Value attack = node(ActType::SKILL_ATTACK, param, Value::list({attacked}));
		Value group =
			node(ActType::SKILL_GROUP, Value::table({{"caster", caster}, {"skillGroupID", skillGroupID}}), Value::list({attack}));
		game::send("MESSAGE_BATTLE_PLAY_ACTION", {{"actionData", group}});
	}
};

} // namespace

TEST_F(BattleSkillsTest, TargetsAreToldWhenTheyAreHitWhateverTheSkillLooksLike)
{
	begin();
	wait(1);
	size_t before = view().effectContainer->getChildren().size();
	Value looks = game::gConfig->getClientTable("skill_show");
	Value lance = game::gConfig->getServerConfig("skill_effect", 13000101, true); // shared
	auto health = [this] { return enemy().getAttr_healthCurrent(); };

	int64_t full = health();
	strike(13000101, 1);
	wait(0.5);
	EXPECT_EQ(health(), full) << "the fire is still on its way";
	wait(2.5);
	EXPECT_EQ(health(), full - 1);

	Value block = Value::table({{"efxName", "effect_skill_strike_fire"}, {"efxPosType", "CASTER_UNIT_CENTER"}});
	block.set("vfxFrameEvents", Value::list({Value::table({{"frame", 9}, {"name", "Shake_Hit_Next"}})}));
	for (auto &member : engine::membersOf<game::BattleDef::SkillEffectTemplateID>()) {
		Value record =
			Value::table({{"efxTemplateID", member.name}, {"castParam", block}, {"attackParam", block}, {"hitParam", block}});
		looks.set(member.name, record);
	}
	std::vector<Value> names{"", "nobody_drew_it"};
	test::expectComplaint("skill 13000101: skill_show has no nobody_drew_it");
	for (const auto &entry : looks.entries())
		names.push_back(entry.key);
	for (const Value &name : names) {
		full = health();
		lance.set("effectShow", name);
		strike(13000101, 1);
		wait(3);
		EXPECT_EQ(health(), full - 1) << name.text();
		EXPECT_EQ(view().effectContainer->getChildren().size(), before) << name.text();
	}
	lance.set("effectShow", "fire_lance");
}

TEST_F(BattleSkillsTest, WhoIsStruckStaysInTheLightUntilOneHasSeenIt)
{
	constexpr int flameLance = 11000101;
	begin();
	wait(1);
	auto untilHit = [this] {
		for (int64_t full = enemy().getAttr_healthCurrent(), i = 0; enemy().getAttr_healthCurrent() == full && i < 200; i++)
			wait(0.03);
	};
	auto isLit = [this] { return enemy().node.getGroupID() != 0; };
	strike(13000101, 1, flameLance);
	untilHit();
	wait(0.3);
	EXPECT_TRUE(isLit());
	strike(13000101, 1, flameLance); // the next skill follows at once
	untilHit();
	for (int i = 0; i < 50 && isDark(); i++) {
		EXPECT_TRUE(isLit());
		wait(0.05);
	}
	wait(0.5);
	EXPECT_FALSE(isLit());
}

TEST_F(BattleSkillsTest, ABuffActsWithoutACastOfItsOwner)
{
	constexpr int might = 1200121001, flameLance = 11000101;
	begin();
	wait(1);
	strike(13000101, 1, flameLance);
	wait(0.5);
	EXPECT_TRUE(isDark());
	wait(5);
	buffActs(might);
	for (int i = 0; i < 10; i++) {
		EXPECT_FALSE(isDark());
		wait(0.1);
	}
}
