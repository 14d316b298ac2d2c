/*
 * Files a finished zone's seconds under its name: the count and sum grow, and only a longer run
 * replaces the longest.
 */
#include "engine/base/Zones.h"

#include <algorithm>

namespace engine {

Zones &zones()
{
	static Zones all;
	return all;
}

void Zone::end() const
{
	double seconds = std::chrono::duration<double>(Clock::now() - began_).count();
	Zones::Times &times = zones().times[name_];
	times.count++;
	times.sum += seconds;
	if (seconds <= times.longest)
		return;
	times.longest = seconds;
	times.slowest = about_;
}

} // namespace engine
