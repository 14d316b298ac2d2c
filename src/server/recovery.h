#pragma once

#include "server/Player.h"

#include <functional>

namespace server {

// Stamina and the like recovers by itself: one point every `seconds`, up to `most`. `next` is the time at which the next point is
// due. Adds the points that have become due since then and returns the new time; 0: the stamina is full.
int64_t recover(Player &player, const Item &kind, int64_t most, int64_t seconds, int64_t next);

// Brings such things up to date, and tells the client, before a player is given more of them: a gift may go beyond the most, and
// what had come back by then would be lost.
//
//	const Recovering stamina{ResourceTypeEnum::PVE_STA, [](Player &player) { ... recover(...) ... }};
struct Recovering {
	Recovering(int type, std::function<void(Player &player)> restore);
};
void restoreBeforeGift(Player &player, const Item &gift);

} // namespace server
