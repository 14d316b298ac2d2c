#pragma once

#include <cstdint>
#include <map>

namespace game {

// Which chapter of an event opens when: by weekday, Monday 1 to Sunday 7.
struct WeekPlan {
	std::map<int, int> morning, afternoon;
};
WeekPlan makeWeekPlan(int today); // for this player, who may have come to the harder ones

int weekdayOf(int64_t time); // of server seconds, UTC

} // namespace game
