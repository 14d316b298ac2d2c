#pragma once

#include "server/Player.h"

namespace server {

int64_t childPower(Player &player); // of what the player's children have learnt

} // namespace server
