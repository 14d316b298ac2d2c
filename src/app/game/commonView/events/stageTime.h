#pragma once

#include "app/game/gameFlow/ctrl/ctrlModule/events/Activity.h"

namespace game {

// What remains of the stage of an event that is announced, runs, and then still gives its rewards (1, 2, 3): "Ends in 3 days".
// A deferred text with markup.
Value stageTimeText(const Activity &event);
Value stageTimeText(int stage, int64_t end); // of a stage that ends then, server seconds

} // namespace game
