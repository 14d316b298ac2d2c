/*
 * Numbers five kinds of animation and four directions, both from 1.
 */
#pragma once

#include "engine/base/Enum.h"

namespace game::ActivityBoardDef {

ENUM(ShowAniType, None = 1, Normal, Joker, Joker_affect, Special);
ENUM(ShowAniDirectionType, Left = 1, Up, Right, Down);

} // namespace game::ActivityBoardDef
