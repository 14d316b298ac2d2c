#pragma once

#include "engine/node/Node.h"

#include <string>
#include <vector>

namespace game {

// Looks at what a screen shows as an art director would: figures that stand there whole but lose a hat or a hand at the edge of
// their box (one whose feet aren't seen is a portrait, and cut on purpose), and buttons that are yellow without a price. A line
// each.
std::vector<std::string> findLookFaults(const Node &screen);

} // namespace game
