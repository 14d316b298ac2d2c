#pragma once

#include "engine/base/Value.h"
#include "engine/draw/Sprite.h"

namespace game {

// The picture that a row of an event or stage names, as [picture, scale, how much higher than in the layout]. An empty one
// changes nothing.
void showSceneArt(Sprite &place, const Value &scene);

} // namespace game
