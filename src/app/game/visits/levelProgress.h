#pragma once

#include <cstdint>

namespace game {

// How far something has come: its level, and what it has gathered since that began.
struct LevelProgress {
	int level = 1;
	int64_t value = 0;
};

// Where it stood before it gained so much. needOf(level) is what takes it from that level to the next. What doesn't fit, since
// the first levels ask for less, begins at level 1.
template <class NeedOf> LevelProgress progressBefore(LevelProgress now, int64_t gain, const NeedOf &needOf)
{
	int64_t value = now.value - gain;
	int level = now.level;
	while (value < 0 && level > 1)
		value += needOf(--level);
	return {level, value < 0 ? 0 : value};
}

} // namespace game
