#pragma once

#include "engine/draw/Sprite.h"

namespace game::UIUtil {

// A background turns into another one: "crazyParametricFun", "dreamy", "ripple", "burn", "simpleZoom", "glitchMemories",
// "circleopen", "directionalwipe" or "filmBurn", as GuideDef::ShaderBgEffect numbers them. With another name it changes at
// once.
void bgTransitions(const Ref<Sprite> &sprite, std::string_view frameName, std::string_view transition, double seconds = 1.2);

} // namespace game::UIUtil
