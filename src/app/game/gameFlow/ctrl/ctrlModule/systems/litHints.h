#pragma once

#include <map>

namespace game {

// For developers: how many things wait for the player by each red dot's own rule, without the sums of others.
std::map<int, int> litHints();

} // namespace game
