#pragma once

#include "engine/node/Node.h"

#include <string>
#include <vector>

namespace game {

// Looks for buttons that lie under a list: it would take their touches, also while it is empty. Hidden buttons count, since
// most of them are shown just when there is nothing to list. A line each.
std::vector<std::string> findCoveredButtons(Node &screen);

// Looks for buttons that don't answer: one sees them, but nobody listens to them, or the press look of one that names a node
// for it is off. What only holds touches off isn't seen. A line each.
std::vector<std::string> findSilentButtons(const Node &screen);

} // namespace game
