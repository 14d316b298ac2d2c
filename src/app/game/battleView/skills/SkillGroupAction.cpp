/*
 * Plays a whole group: its script calls for the caster's animation and for the sub-skills, each of
 * which becomes a SkillAction of its own. perform sorts the members into lists and waits for one
 * list before it begins the next; a member counts as done when all its targets have popped. At the
 * end the waits are released and the view is told which battle count has finished.
 */
#include "app/game/battleView/skills/SkillGroupAction.h"

#include "app/common/read/skillRead.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/skills/skillActionConfig.h"
#include "app/game/battleView/units/BattleChar.h"

namespace game {

using BattleDef::ActType;

void SkillGroupAction::s1()
{
	// The id and the kind of attack must be set before the script starts, because
	// tabCasterSkillSpellAnimation chooses by them.
	int kind = actionData["actType"].toInt();
	if (kind == ActType::SKILL_GROUP) {
		skillGroupID = actParam["skillGroupID"].toInt();
		isNormalAttack = skillRead::getSkillActiveIsNormalAttack(skillGroupID);
	} else if (kind == ActType::ITEM_SKILL_GROUP) {
		skillGroupID = actParam["itemSkillID"].toInt();
	}
	startEffectShow(skillActionConfig::scriptOf(*this));
}

void SkillGroupAction::final()
{
	// Whoever still waits is let go before the view hears that the group is over.
	releaseAllWaits();
	int kind = actionData["actType"].toInt();
	if (kind == ActType::SKILL_GROUP)
		battleView->onSkillGroupFinal_Skill(actionData["battleCount"].toInt(),
											getCaster()["battleSide"].text() == BattleDef::BattleSide::ATTACKER);
	else if (kind == ActType::ITEM_SKILL_GROUP)
		battleView->onSkillGroupFinal_Item(actionData["battleCount"].toInt());
}

Tab SkillGroupAction::tabCasterSkillSpellAnimation()
{
	auto caster = getCasterNode();
	// Without a caster there is still a tab to wait for, one that takes no time.
	if (!caster)
		return g_t::delay(0);
	return isNormalAttack ? caster->tabNormalAttackAnimation() : caster->tabSkillAttackAnimation(skillGroupID);
}

Tab SkillGroupAction::tabPerformSkillGroup(double delay)
{
	return flow(this, &SkillGroupAction::perform, delay);
}

// The lists one after another, by their numbers; the members of a list a little apart.
Flow<> SkillGroupAction::perform(Context &c, double delay)
{
	// The map puts the lists in order of their numbers, and a member without a number goes to list
	// 1. Members numbered 2, 1, 2 give list 1 with member 2, then list 2 with members 1 and 3; at
	// a delay of 0.2, member 3 starts 0.2 after member 1.
	std::map<int, std::vector<int>> lists;
	int index = 0;
	for (const Value &member : actionData["subActions"].items())
		lists[member["actParam"]["skillParam"]["skillIndex"].toInt(1)].push_back(++index);
	for (auto &[number, members] : lists) {
		std::vector<Tab> starts;
		for (size_t i = 0; i < members.size(); i++)
			starts.push_back(g_t::seq(g_t::delay(static_cast<double>(i) * delay), tabSubSkill(members[i])));
		co_await c.call("list", g_t::joinWithArray(starts));
	}
}

Tab SkillGroupAction::tabSubSkill(int index)
{
	return flow([this, index](Context &) -> Flow<> {
		Value member = actionData["subActions"].at(index);
		Ref<SkillAction> player(
			call<SkillAction>("s_" + std::to_string(index) + "_SkillAction", {}, member, battleView, index).get());
		// The trigger comes even when the player has already ended, then with an empty value, so
		// that nobody waits for it in vain.
		triggerWaitContext(std::to_string(index), player && player->alive() ? pack(player) : Value());
		if (player && player->alive())
			co_await player->tabWaitAllTargetsPop();
	});
}

std::vector<ViewRef<BattleChar>> SkillGroupAction::participants() const
{
	std::vector<ViewRef<BattleChar>> list{getCasterNode()};
	for (const Value &member : actionData["subActions"].items())
		for (const Value &target : member["actParam"]["targets"].items())
			list.push_back(battleView->getCharNodeByInfo(target));
	// Units without a node are dropped. One that is hit by two members stays in the list twice and
	// is told twice.
	std::erase_if(list, [](auto &one) { return !one; });
	return list;
}

void SkillGroupAction::onSkillEffectBegin()
{
	for (auto &one : participants())
		one->onSkillEffectBegin();
}

void SkillGroupAction::onSkillEffectEnd()
{
	for (auto &one : participants())
		one->onSkillEffectEnd();
}

} // namespace game
