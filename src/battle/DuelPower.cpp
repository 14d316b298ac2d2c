#include "battle/DuelPower.h"

#include <algorithm>

namespace battle {

DuelPower DuelPower::fresh(const std::vector<int64_t> &segments)
{
	return segments.empty() ? DuelPower{1, 100, 100} : DuelPower{1, segments.front(), segments.front()};
}

void DuelPower::place(const std::vector<int64_t> &segments, int64_t index, int64_t left)
{
	powerIdx = index;
	leftPower = left;
	auto last = static_cast<int64_t>(segments.size());
	maxPower = last ? segments[static_cast<size_t>(std::clamp<int64_t>(index, 1, last) - 1)] : 0;
}

// A segment that is emptied exactly gives way to the next, full one; only a finite rival's last one stays empty.
void DuelPower::hit(const std::vector<int64_t> &segments, bool isEndless, int64_t damage)
{
	auto count = static_cast<int64_t>(segments.size());
	if (!count)
		return;
	int64_t index = powerIdx, left = leftPower - damage;
	while (left <= 0 && index < count)
		left += segments[static_cast<size_t>(index++)];
	if (left <= 0 && isEndless && segments.back() > 0) {
		int64_t size = segments.back(), more = -left / size + 1; // however many, in one step
		left += more * size;
		index += more;
	} else if (left <= 0) {
		index = count;
		left = 0;
	}
	place(segments, index, left);
}

} // namespace battle
