#pragma once

#include "server/Player.h"

namespace server {

// The prison holds so many; those who sit there are judged after a while by themselves, and pay for it.
bool isPrisonFull(Player &player);
bool isInPrison(Player &player, int64_t prisonerID);
// Somebody was caught. In a full prison he is judged at once: what that brought, which the player has already; else nothing.
std::vector<Item> imprison(Player &player, int64_t prisonerID);

} // namespace server
