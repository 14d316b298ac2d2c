#pragma once

#include "server/Player.h"

namespace server {

void tellPower(Player &player); // what makes the kingdom strong has changed

} // namespace server
