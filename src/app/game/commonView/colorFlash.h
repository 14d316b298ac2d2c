#pragma once

#include "engine/node/Node.h"

namespace game {

// One colour over all of a picture or figure, white mostly: for a moment when it is hit or appears, or by hand while it dies.
// Each node has its own; children aren't reached.
void playColorFlash(engine::Node &node, engine::Color color, double hold, double fade);
void setColorFlash(engine::Node &node, engine::Color color, double strength); // 0: its own colours, 1: only the flash's
engine::Ref<engine::Action> colorFlashTo(double seconds, engine::Color from, engine::Color to, double strength, double strengthTo);

// A picture or figure is eaten away with glowing edges, until nothing is left. setColorFlash(node, {}, 0) brings it back.
engine::Ref<engine::Action> dissolveAway(double seconds);

} // namespace game
