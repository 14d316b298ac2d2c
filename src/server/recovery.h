#pragma once

#include "server/Player.h"

namespace server {

// Stamina and the like recovers by itself: one point every `seconds`, up to `most`. `next` is the time at which the next point is
// due. Adds the points that have become due since then and returns the new time; 0: the stamina is full.
int64_t recover(Player &player, const Item &kind, int64_t most, int64_t seconds, int64_t next);

} // namespace server
