#pragma once

#include "engine/base/Value.h"

namespace game {

class BattleView;

// Finds moves for the auto battle and the hints, from what the screen shows.
namespace BattleAssistantUtils {

// The next operation {opType, opParam}: a skill that is ready, else the best move on the board. Nothing when there is none.
Value getAutoBattleOPCmd(const BattleView &view);
Value getBestMove(const BattleView &view); // SWAP_GEM {curGem, targetGem} or USE_GEM {curGem}

} // namespace BattleAssistantUtils

} // namespace game
