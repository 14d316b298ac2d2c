#pragma once

#include "engine/node/View.h"

namespace game {

// How good a troop of guards is at its kind of fight, on nodes of these names: labRare, and nodeRareAni where the best shine.
void showGuardRare(const View &on, int64_t troopsID); // 0: nothing

} // namespace game
