#pragma once

#include "engine/node/Node.h"

#include <string>
#include <vector>

namespace game {

// Looks for buttons that lie under a list: it would take their touches, also while it is empty. Hidden buttons count, since
// most of them are shown just when there is nothing to list. A line each.
std::vector<std::string> findCoveredButtons(Node &screen);

} // namespace game
