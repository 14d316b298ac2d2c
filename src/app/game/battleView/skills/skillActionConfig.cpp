#include "app/game/battleView/skills/skillActionConfig.h"

#include "app/common/helpers/animations.h"
#include "app/common/read/skillRead.h"
#include "app/game/battleView/BattleChar.h"
#include "app/game/battleView/BattleView.h"
#include "app/constdef/CommonDef.h"

namespace game::skillActionConfig {

namespace {

template <class Player> Tab find(Player &player, const std::string &efxResID)
{
	auto script = scripts<Player>().find(efxResID);
	return script == scripts<Player>().end() ? Tab() : script->second(player);
}

// A flash in the caster's element on everybody who is hit, who then plays the hit.
Tab plainSkill(SkillAction &player)
{
	return flow([&player](Context &) -> Flow<> {
		co_await g_t::skipFrames(1);
		std::string element = CommonDef::AttributeType2Str2[player.getCasterAttributeType()];
		for (int i = 1; i <= static_cast<int>(player.getTargets().size()); i++)
			if (auto target = player.getTargetNode(i))
				player.battleView->playEffect("effect_battle_hit_" + element, target->getHitPoint());
		co_await g_t::delay(0.1);
		for (int i = 1; i <= static_cast<int>(player.getTargets().size()); i++)
			if (auto target = player.getTargetNode(i))
				target->playAttackedBySkill();
		player.popAllTargets();
	});
}

Tab plainGroup(SkillGroupAction &player)
{
	return flow([&player](Context &c) -> Flow<> {
		co_await g_t::skipFrames(1);
		bool isCast = bool(player.getCasterNode());
		if (isCast)
			player.onSkillEffectBegin();
		if (isCast && !player.isNormalAttack)
			co_await c.call("show", player.getCasterNode()->tabPlaySkillEfxShow());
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
	Tab script = find(player, skillRead::getSkillEffectRes(player.actParam));
	return script ? script : plainSkill(player);
}

Tab scriptOf(SkillGroupAction &player)
{
	Tab script = find(player, skillRead::getSkillGroupEffectRes(player.skillGroupID));
	return script ? script : plainGroup(player);
}

} // namespace game::skillActionConfig
