/*
 * Runs one sub-skill's script and turns the hit on each target into a trigger named after its
 * index, which releases whoever waits for that target.
 */
#include "app/game/battleView/skills/SkillAction.h"

#include "app/game/battleView/BattleLogs.h"
#include "app/game/battleView/skills/skillActionConfig.h"

namespace game {

void SkillAction::s1()
{
	startEffectShow(skillActionConfig::scriptOf(*this));
}

Tab SkillAction::tabWaitAllTargetsPop()
{
	std::vector<Tab> pops;
	for (int i = 1; i <= static_cast<int>(getTargets().size()); i++)
		pops.push_back(tabWaitTargetPop(i));
	return g_t::joinWithArray(pops);
}

void SkillAction::popTargetByIndex(int targetIndex)
{
	BattleLogs::tell([&] {
		return "skillUID(" + std::to_string(skillUID) + ")_skillIndex(" + std::to_string(skillIndex) + ")_targetIndex(" +
			   std::to_string(targetIndex) + ")";
	});
	// Target 2 triggers "popTarget_2", the key that tabWaitTargetPop builds for itself: change
	// both together.
	triggerWaitContext("popTarget_" + std::to_string(targetIndex));
}

void SkillAction::popAllTargets()
{
	for (int i = 1; i <= static_cast<int>(getTargets().size()); i++)
		popTargetByIndex(i);
}

} // namespace game
