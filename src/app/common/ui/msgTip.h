#pragma once

#include "engine/base/Value.h"

namespace game {

// A line that rises over everything for a moment and takes no touches. A plain text or a deferred one.
void ZadaDShowMsgTip(const engine::Value &text);

} // namespace game
