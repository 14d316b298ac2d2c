#pragma once

#include "engine/node/Node.h"

#include <string>
#include <vector>

namespace game {

// Looks at the texts that a screen shows as a person would: which run off the screen or out of their box, cover
// one another, or got too small to read. A line each.
std::vector<std::string> findTextFaults(const Node &screen);

} // namespace game
