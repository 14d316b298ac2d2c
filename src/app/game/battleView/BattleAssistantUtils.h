#pragma once

#include "engine/base/Value.h"

namespace game {

class BattleView;

// Finds moves for the auto battle and the hints, from what the screen shows.
namespace BattleAssistantUtils {

// The next operation {opType, opParam}: a skill that is ready, else the best move on the board. Nothing when there is none.
Value getAutoBattleOPCmd(const BattleView &view);
// SWAP_GEM {curGem, targetGem} or USE_GEM {curGem}. With onlyForHeroes one after which a hero strikes, or nothing.
Value getBestMove(const BattleView &view, bool onlyForHeroes = false);

} // namespace BattleAssistantUtils

} // namespace game
