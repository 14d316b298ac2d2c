#pragma once

#include "engine/node/Touch.h"

namespace engine {

// Thumbs slide while they tap, mostly 3 to 14 points. What has gone further is a drag: for buttons, lists and maps alike, so that
// each touch does one or the other.
constexpr double tapReach = 16;
inline bool isTap(const Touch &touch)
{
	return touch.travel() <= tapReach;
}

} // namespace engine
