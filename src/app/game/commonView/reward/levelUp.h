#pragma once

#include "app/common/tabMachine/Flow.h"

namespace game::gameUtil {

// Celebrates the levels that the player has gained and not yet seen, with what they have brought. Ends at once when there are
// none.
Flow<> tabPlayerUpgrade(vandoContext &c);

} // namespace game::gameUtil
