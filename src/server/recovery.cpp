/*
 * Gives back what recovers with time, and does so before a gift of the same type comes on top.
 * Each Recovering enters a rule for its type, and restoreBeforeGift() runs that rule unless a
 * recovery is already under way.
 */
#include "server/recovery.h"

#include <algorithm>
#include <map>

namespace server {

// Made at first use, so it exists whichever file's Recovering is constructed first.
static std::map<int, std::function<void(Player &player)>> &rules() // filled before main(), never changed after
{
	static std::map<int, std::function<void(Player &)>> all;
	return all;
}

static int recoveries = 0; // while one runs, the gift is what has come back itself
struct Recovery {
	Recovery() { recoveries++; }
	~Recovery() { recoveries--; }
};

Recovering::Recovering(int type, std::function<void(Player &player)> restore)
{
	rules().emplace(type, std::move(restore));
}

void restoreBeforeGift(Player &player, const Item &gift)
{
	if (auto rule = rules().find(gift.type); rule != rules().end() && !recoveries)
		rule->second(player);
}

int64_t recover(Player &player, const Item &kind, int64_t most, int64_t seconds, int64_t next)
{
	int64_t missing = most - player.count(kind);
	if (next && next <= player.now() && missing > 0) {
		// The point due at `next` counts too, hence + 1. With next 100, now 250 and 60 seconds a
		// point, 3 points are due (100, 160, 220) and next becomes 280.
		int64_t points = std::min(missing, (player.now() - next) / seconds + 1);
		Recovery running;
		player.give({{.type = kind.type, .id = kind.id, .count = points}});
		missing -= points;
		next += points * seconds;
	}
	return missing <= 0 ? 0 : next ? next : player.now() + seconds;
}

} // namespace server
