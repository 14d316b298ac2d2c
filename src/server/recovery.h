#pragma once

#include "server/Player.h"

namespace server {

// Stamina and the like comes back by itself: a point each so many seconds, up to so many. Gives what has come since `next`, when a point
// was due, and tells when the next one is; 0: it is full.
int64_t recover(Player &player, const Item &kind, int64_t most, int64_t seconds, int64_t next);

} // namespace server
