#pragma once

#include "app/game/battleView/skills/SkillActionBase.h"

namespace game {

// Shows one sub-skill: an attack of one caster on several targets. Its script pops each target when that is hit, and
// the pop releases the action that waits to play the hit.
class SkillAction : public SkillActionBase {
public:
	using SkillActionBase::SkillActionBase;
	STEPS(SkillAction, s1, final)

	Tab tabWaitTargetPop(int targetIndex) { return tabWaitTriggerEvent("popTarget_" + std::to_string(targetIndex)); }
	Tab tabWaitAllTargetsPop();
	void popTargetByIndex(int targetIndex);
	void popAllTargets();

private:
	void s1();
	void final() { releaseAllWaits(); }
};

} // namespace game
