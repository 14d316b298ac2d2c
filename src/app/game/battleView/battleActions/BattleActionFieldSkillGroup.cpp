/*
 * Tells the view's field skills that one has been triggered, with the node's whole record.
 */
#include "app/game/battleView/battleActions/BattleActionGroupBase.h"

#include "app/game/battleView/BattleFieldSkills.h"
#include "app/game/battleView/BattleView.h"

namespace game {

namespace {

struct BattleActionFieldSkillGroup : BattleActionGroupBase {
	void play() override { battleView->fieldSkills->onTriggered(actParam); }
};

const BattleActionClass<BattleActionFieldSkillGroup> battleActionFieldSkillGroupEntry{"BattleActionFieldSkillGroup"};

} // namespace

} // namespace game
