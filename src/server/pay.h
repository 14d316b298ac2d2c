#pragma once

#include "server/Player.h"

namespace server {

// The answer to a request that orders goods for money: payCreateOrder, and a feature's own in its place {goodsId, ...}. What is
// paid comes to the feature's paid (Feature.h).
Answer createOrder(Player &player, const Value &asked);

// Gives what lies in goods for money, and shows it to the player.
void giveBought(Player &player, int64_t goodsId);

} // namespace server
