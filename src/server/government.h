#pragma once

#include "server/Player.h"

namespace server {

int64_t governmentPower(Player &player); // what his wise decisions add to the kingdom's power

} // namespace server
