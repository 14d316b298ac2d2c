/*
 * Looks up alliance duel rows and rules in the server configuration at each call.
 */
#include "app/common/read/AllianceDuelRead.h"

#include "app/common/ConfigManager.h"

#include <algorithm>

namespace game::AllianceDuelRead {

Value rival_getCfgByID(int duelID)
{
	return gConfig->getServerTable("alliance_duel_rival")[duelID];
}
Value config(const char *name)
{
	return gConfig->getServerConfig("alliance_duel_config", 1, true)[name];
}

Value inspire_next(int paidTimes)
{
	Value steps = gConfig->getServerTable("alliance_duel_inspire");
	return steps.at(std::min<int64_t>(int64_t(steps.size()), paidTimes + 1));
}

int getInspireIconNum(int64_t percent) // a flame for each ten percent
{
	constexpr int64_t most = 5;
	// Adding 9 rounds up: 1 to 10 percent give one flame, 11 give two, and anything above 40 gives
	// five.
	return int(std::clamp<int64_t>((percent + 9) / 10, 0, most));
}

} // namespace game::AllianceDuelRead
