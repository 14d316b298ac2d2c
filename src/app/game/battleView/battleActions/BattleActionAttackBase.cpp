/*
 * Plays one blow at several targets. tabAction starts a flow for each child, and each flow waits
 * until the skill's presentation reaches its target, marks the effects that are to show a text,
 * and then plays the child's own tree. The marks are flags in the effect records of that tree, so
 * they have to be set before the child is played.
 */
#include "app/game/battleView/battleActions/BattleActionAttackBase.h"

#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/skills/SkillAction.h"
#include "app/game/battleView/units/BattleChar.h"
#include "engine/base/Zones.h"

namespace game {

using BattleDef::ActType;

Flow<> BattleActionAttackBase::tabAction(Context &c)
{
	Zone zone(zoneName);
	// A taunt flag of 0 counts as no taunt, whatever toBool makes of it.
	if (actParam["isTaunt"].toBool() && actParam["isTaunt"] != 0) {
		for (auto [list, textID] : {std::pair("targets", 991109), std::pair("protects", 991108)})
			for (const Value &reference : actParam[list].items())
				if (auto unit = battleView->getCharNodeByInfo(reference))
					unit->directPlayNoticeLabel(textID);
	}
	int index = 0;
	// Nothing is awaited here, so the targets run side by side under the names atk_1_ss, atk_2_ss
	// and so on; the action still ends only when they have ended.
	for (const Value &attacked : actionData["subActions"].items())
		c.call("atk_" + std::to_string(++index) + "_ss", flow(this, &BattleActionAttackBase::tabAttack, attacked));
	co_return;
}

Flow<> BattleActionAttackBase::tabAttack(Context &c, Value attacked)
{
	int targetIndex = attacked["actParam"]["target"]["targetIndex"].toInt();
	// Without a living presentation there is no hit to wait for. Otherwise a nonzero index waits
	// for that target's own pop, and 0 for the show of the effect.
	if (!skill || !skill->alive())
		co_await g_t::delay(0);
	else if (targetIndex)
		co_await c.call("s2", skill->tabWaitTargetPop(targetIndex));
	else
		co_await c.call("s2", skill->tabProxyOfEffectShow());
	{
		// The block closes the zone before the wait below, so that only the marking is measured.
		Zone zone(zoneName);
		actionAttacked(attacked);
	}
	co_await c.call("s6", of(attacked, battleView));
}

void BattleActionAttackBase::actionAttacked(const Value &attacked)
{
	const Value &param = attacked["actParam"];
	auto unit = battleView->getCharNodeByInfo(param["target"]);
	// A miss ends here: at most the dodge text is shown, and no effect is marked.
	if (!param["isHit"].toBool()) {
		if (unit && !param["preprocessFlag_ignoreMissEffectLabel"])
			unit->playEffectLabel(Value::table({{"isDodge", true}}));
		return;
	}
	if (unit && param["isReflex"].toBool())
		unit->playEffectLabel(Value::table({{"isReflex", true}}));
	for (const Value &hit : attacked["subActions"].items())
		if (hit["actType"] == int(ActType::EFFECT_HIT))
			for (const Value &effectNode : hit["subActions"].items())
				effectAttacked(effectNode);
}

void BattleActionAttackBase::effectAttacked(const Value &effectNode, const std::string &buffIcon)
{
	int kind = effectNode["actType"].toInt();
	Value effect = effectNode["actParam"]["effect"];
	if (!effect || !battleView->getCharNodeByInfo(effectNode["actParam"]["target"]))
		return;
	bool isCure = kind == ActType::EFFECT_CURE || kind == ActType::HERO_REVIVAL;
	bool isWanted =
		isCure || kind == ActType::EFFECT_DAMAGE || kind == ActType::EFFECT_DAMAGE_PERCENT || kind == ActType::HERO_GENERATE_MANA;
	// A mana type overrules the verdict by kind: an EFFECT_DAMAGE whose mana type is neither of
	// these two is not wanted after all.
	if (int manaType = effect["generateManaType"].toInt()) {
		isWanted = manaType == battle::GenerateManaType::BE_USED_SKILL || manaType == battle::GenerateManaType::BE_USED_ITEM;
		if (isWanted)
			effect.set("isGenerateMana", true);
	}
	if (!isWanted)
		return;
	if (!buffIcon.empty()) {
		effect.set("isBuff", true);
		effect.set("buffIcon", buffIcon);
	}
	if (isCure)
		effect.set("isEffectCure", true);
	effect.set("needPlayEffectLabel", true);
}

} // namespace game
