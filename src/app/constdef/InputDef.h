#pragma once

#include "engine/base/Enum.h"

namespace game::InputDef {

inline constexpr int MAX_IDLE_TIME = 900;            // seconds without input until the client disconnects
inline constexpr int WATCH_INPUT_IDLE_INTERVAL = 60; // seconds between the looks

} // namespace game::InputDef
