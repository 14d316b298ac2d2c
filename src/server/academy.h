#pragma once

#include "server/Player.h"

namespace server {

bool isOnTour(const Player &player, int heroID); // the academy's; who is back and hasn't been welcomed yet counts too
bool canTour(Player &player);                    // one more today, and the coach is at home

} // namespace server
