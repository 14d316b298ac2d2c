#pragma once

#include "server/Player.h"

namespace server {

int64_t visitPower(Player &player); // what the kingdom owes to the city's areas

} // namespace server
