#pragma once

#include "server/Player.h"

namespace server {

inline constexpr int callsSomebody = 3; // a thing's activeUse: so many shards bring what item_synthesis tells

int64_t expiryOf(Player &player, int64_t itemID); // when it will be worth nothing, from its first coming on; 0: it lasts
// Things whose time is over have been taken away: the player hears of it when he has logged in.
void pushExpired(Player &player, const std::vector<Item> &gone);

bool isBattleItem(World &world, int64_t itemID); // one that is used in battles

// As they come into the bag: there is room for so many kinds; what finds no place is sold at once.
std::vector<Item> fittedInto(Player &player, std::vector<Item> things);

} // namespace server
