#pragma once

#include "engine/draw/Sprite.h"

namespace game::UIUtil {

// A background turns into another one, in one of the fifty ways of res/Shaders/bgTransitions.fsh: "burn", "dreamy"...
// With another name it changes at once. "displacement" and "luma" go by the colours of a third picture, the map.
void bgTransitions(const Ref<Sprite> &sprite, std::string_view frameName, std::string_view transition, double seconds = 1.2,
				   std::string_view map = {});

} // namespace game::UIUtil
