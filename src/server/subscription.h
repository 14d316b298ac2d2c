#pragma once

#include "server/Player.h"

namespace server {

void subscribe(Player &player, int64_t days); // adds them; -1: for ever
bool isSubscribed(Player &player);            // now

} // namespace server
