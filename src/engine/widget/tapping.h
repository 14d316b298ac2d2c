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

// A list or a map that glides faster, in points a second, is caught by the touch that stops it, whatever lies there. Who touches
// a slower one can aim, and means it.
constexpr double caughtFrom = 70;

} // namespace engine
