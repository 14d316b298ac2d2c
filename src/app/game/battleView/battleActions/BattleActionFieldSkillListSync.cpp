/*
 * Keeps the view's field skills in step with the battle. Each of the kinds only forwards to
 * fieldSkills and holds no state.
 */
#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/game/battleView/BattleFieldSkills.h"
#include "app/game/battleView/BattleView.h"

namespace game {

namespace {

struct BattleActionFieldSkillListSync : BattleAction {
	void play() override { battleView->fieldSkills->onListSync(actParam["skillIDList"]); }
};

struct BattleActionFieldSkillRoundSync : BattleAction {
	void play() override { battleView->fieldSkills->onRoundSync(actParam); }
};

struct BattleActionFieldSkillAttrSync : BattleAction { // the buffs that it lays on everybody are its children
	// The same call as in BattleActionFieldSkillGroup, so this sync is shown as a trigger.
	void play() override { battleView->fieldSkills->onTriggered(actParam); }
};

// These constants are never read; constructing them enters each class under its string, by which
// its nodes are found.
const BattleActionClass<BattleActionFieldSkillListSync> list{"BattleActionFieldSkillListSync"};
const BattleActionClass<BattleActionFieldSkillRoundSync> round{"BattleActionFieldSkillRoundSync"};
const BattleActionClass<BattleActionFieldSkillAttrSync> attributes{"BattleActionFieldSkillAttrSync"};

} // namespace

} // namespace game
