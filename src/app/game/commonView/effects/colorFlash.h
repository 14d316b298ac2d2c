#pragma once

#include "engine/node/Node.h"

namespace game {

// One colour over all of a picture or figure, white mostly: for a moment when it is hit or appears, or by hand while it dies.
// Each node has its own; children aren't reached.
void playColorFlash(Node &node, Color color, double hold, double fade);
void setColorFlash(Node &node, Color color, double strength); // 0: its own colours, 1: only the flash's
Ref<Action> colorFlashTo(double seconds, Color from, Color to, double strength, double strengthTo);

// A picture or figure is eaten away with glowing edges, until nothing is left. setColorFlash(node, {}, 0) brings it back.
Ref<Action> dissolveAway(double seconds);

} // namespace game
