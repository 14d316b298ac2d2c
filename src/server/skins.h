#pragma once

#include "server/Player.h"

namespace server {

int64_t backgroundOf(Player &player);         // the scene before which the lord has himself shown; 1: the usual one
bool hasLook(Player &player, int64_t skinID); // that this row of "decorate" brings, be it only for some days

} // namespace server
