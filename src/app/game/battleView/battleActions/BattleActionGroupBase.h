#pragma once

#include "app/game/battleView/battleActions/BattleAction.h"

namespace game {

// Base of groups of sub-skills: a hero's skill, an item, what buffs, the field, followers or gems set off.
//
// One SkillGroupAction shows the whole group; each child starts when that shows its sub-skill, and gets its presentation.
class BattleActionGroupBase : public BattleAction {
protected:
	Flow<> tabBattleAction(Context &c) override;
};

} // namespace game
