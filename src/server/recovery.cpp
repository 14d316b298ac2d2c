#include "server/recovery.h"

#include <algorithm>

namespace server {

int64_t recover(Player &player, const Item &kind, int64_t most, int64_t seconds, int64_t next)
{
	int64_t missing = most - player.count(kind);
	if (next && next <= player.now() && missing > 0) {
		int64_t points = std::min(missing, (player.now() - next) / seconds + 1);
		player.give({{.type = kind.type, .id = kind.id, .count = points}});
		missing -= points;
		next += points * seconds;
	}
	return missing <= 0 ? 0 : next ? next : player.now() + seconds;
}

} // namespace server
