#pragma once

#include "server/Player.h"

namespace server {

void tellLord(Player &player); // who he is and what he wears: his own record has changed

} // namespace server
