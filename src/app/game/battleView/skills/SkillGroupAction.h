#pragma once

#include "app/game/battleView/skills/SkillAction.h"

namespace game {

// Shows a whole group of sub-skills: what its caster does, then its sub-skills, list after list.
//
// For each member it starts a SkillAction and triggers the member's position with it; the group's action then plays
// the member's own node.
class SkillGroupAction : public SkillActionBase {
public:
	static constexpr double kDefaultSubDelay = 0.3; // between the members of a list

	using SkillActionBase::SkillActionBase;
	STEPS(SkillGroupAction, s1, final)

	// Puts out the part's Ref<SkillAction>.
	TabOf<Value> tabWaitSubSkill(int index) { return tabWaitTriggerEvent(std::to_string(index)); }
	Tab tabCasterSkillSpellAnimation();
	Tab tabPerformSkillGroup(double delay = kDefaultSubDelay);
	void onSkillEffectBegin(); // those who take part are lifted above the battlefield
	void onSkillEffectEnd();

	bool isNormalAttack = false;
	int skillGroupID = 0;

private:
	void s1();
	void final();
	Flow<> perform(Context &c, double delay);
	Tab tabSubSkill(int index);
	std::vector<ViewRef<BattleChar>> participants() const;
};

} // namespace game
