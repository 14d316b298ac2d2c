#pragma once

#include "engine/base/Enum.h"

namespace game {

// How a keyframe animation repeats, in the engine's own codes.
ENUM(gWrapMode, Default = 0, Normal, Loop, PingPong = 22, Reverse = 36, LoopReverse = 38, PingPongReverse = 54);

} // namespace game
