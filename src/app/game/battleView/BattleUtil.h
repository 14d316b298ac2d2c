#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/game/battleView/BattleDef.h"

// What the parts of a battle share.
namespace game::BattleUtil {

// Named moments of a battle (BattleDef::FlowControl), at which a feature outside it may put in steps of its own:
//
//	c.call("story", BattleUtil::tabFlowControlAppend(FlowControl::Before_WaveBegan_UnitJoinIn, tabTellStory()));
//
// The battle waits at the moment for a frame, then for the steps that somebody has put in; they are given the data.
Tab tabFlowControlWait(const std::string &flowKey, const Value &data = {});
Tab tabFlowControlAppend(const std::string &flowKey, const Tab &tab); // waits for that moment, once

} // namespace game::BattleUtil
