#pragma once

#include "battle/NRand.h"
#include "server/Player.h"

#include <span>

namespace server {

// The luck of one draw. Equal arguments give equal luck: whoever cuts the link or kills the server to draw again draws the same.
// So "count" has to be kept, and to grow with each draw: mostly how often this player has drawn here.
battle::NRand luckOf(const Player &player, std::string_view what, int64_t count);

// Which one is drawn, from 0 on, each as likely as its weight says. Without any weight it is the first.
size_t drawByWeight(battle::NRand &luck, std::span<const int> weights);

} // namespace server
