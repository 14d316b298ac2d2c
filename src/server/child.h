#pragma once

#include "server/Player.h"

namespace server {

int64_t childPower(Player &player); // of what the player's children have learnt, also those who lead troops
bool hasPupils(Player &player);     // children who haven't grown up

} // namespace server
