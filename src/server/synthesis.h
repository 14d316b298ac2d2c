#pragma once

#include "server/Player.h"

namespace server {

int64_t recipesPower(const Player &player); // what the recipes that he has researched add to his kingdom's power

} // namespace server
