#include "app/game/battleView/skills/skillActionConfig.h"

#include "app/common/ConfigManager.h"
#include "app/common/read/skillRead.h"
#include "app/constdef/CommonDef.h"
#include "app/game/battleView/BattleChar.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/skills/EffectScript.h"

namespace game::skillActionConfig {

namespace {

template <class Player> Tab find(Player &player, const std::string &efxResID)
{
	auto script = scripts<Player>().find(efxResID);
	return script == scripts<Player>().end() ? Tab() : script->second(player);
}

bool doesHarm(const Value &node)
{
	for (const Value &child : node["subActions"].items())
		if (child["actType"] == int(BattleDef::ActType::EFFECT_DAMAGE) || doesHarm(child))
			return true;
	return false;
}

// A flash in the caster's element on everybody who is hit; who is hurt then plays the hit.
Tab plainSkill(SkillAction &player)
{
	bool isAttack = player.getCaster() && player.getTargetBattleSide() != player.getCasterBattleSide();
	return flow([&player, isStruck = isAttack || doesHarm(player.actionData)](Context &) -> Flow<> {
		co_await g_t::skipFrames(1);
		std::string element = CommonDef::AttributeType2Str2[player.getCasterAttributeType()];
		for (int i = 1; i <= static_cast<int>(player.getTargets().size()); i++)
			if (auto target = player.getTargetNode(i))
				player.battleView->playEffect("effect_battle_hit_" + element, target->getHitPoint());
		co_await g_t::delay(0.1);
		if (isStruck)
			player.playAttackedOfAllTargets();
		player.popAllTargets();
	});
}

// Only skills are cast. What a buff, a follower, an item or the field does just happens.
Tab plainGroup(SkillGroupAction &player)
{
	Value blackWhileCasting = Value::table({{"playBlackDuration", 1.5}});
	return flow([&player, blackWhileCasting](Context &c) -> Flow<> {
		co_await g_t::skipFrames(1);
		bool isCast = player.actionData["actType"] == int(BattleDef::ActType::SKILL_GROUP) && player.getCasterNode();
		if (isCast)
			player.onSkillEffectBegin();
		if (isCast && !player.isNormalAttack) {
			player.playBlackEffect(blackWhileCasting);
			co_await c.call("show", player.getCasterNode()->tabPlaySkillEfxShow());
		}
		if (isCast)
			co_await c.call("spell", player.tabCasterSkillSpellAnimation());
		co_await c.call("perform", player.tabPerformSkillGroup());
		if (isCast && !player.isNormalAttack)
			co_await c.call("finish", player.getCasterNode()->tabPlaySkillEfxFinish());
		if (isCast)
			player.onSkillEffectEnd();
	});
}

} // namespace

Tab scriptOf(SkillAction &player)
{
	std::string efxResID = skillRead::getSkillEffectRes(player.actParam);
	if (Tab script = find(player, efxResID))
		return script;
	Tab script = EffectScript::of(gConfig->getClientTable("skill_show")[efxResID], player);
	return script ? script : plainSkill(player);
}

Tab scriptOf(SkillGroupAction &player)
{
	Tab script = find(player, skillRead::getSkillGroupEffectRes(player.skillGroupID));
	return script ? script : plainGroup(player);
}

} // namespace game::skillActionConfig
