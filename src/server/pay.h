#pragma once

#include "server/Player.h"

namespace server {

// The answer to a request that orders goods for money: payCreateOrder, and a feature's own in its place {goodsId, ...}. What is
// paid comes to the feature's paid (Feature.h).
Answer createOrder(Player &player, const Value &asked);

} // namespace server
