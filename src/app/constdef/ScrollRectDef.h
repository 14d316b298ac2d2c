#pragma once

#include "engine/base/Enum.h"

namespace game {

// Elastic: dragging may pass the bounds by a margin and springs back. Clamped: it stays inside.
ENUM(gMovementType, Elastic = 1, Clamped);

} // namespace game
