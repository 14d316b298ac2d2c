#pragma once

#include "server/Player.h"

namespace server {

constexpr int titanParties = 6; // kind of party

// A party for the titan event has changed: what its heroes have done counts only as long as they stand in it.
void titanPartyChanged(Player &player);

} // namespace server
