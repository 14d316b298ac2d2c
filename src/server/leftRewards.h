#pragma once

#include "server/Player.h"

namespace server {

// What a player has reached and not taken in time, as a day, a week or an event ends, isn't lost: it waits for him in the city.
void keepForLater(Player &player, const std::vector<Item> &reward);

} // namespace server
