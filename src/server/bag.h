#pragma once

#include "server/Player.h"

namespace server {

int64_t expiryOf(Player &player, int64_t itemID); // when it will be worth nothing, from its first coming on; 0: it lasts

} // namespace server
