#pragma once

#include "engine/base/Enum.h"

namespace game {

// Animations of a character's avatar.
ENUM(AvatarAnimNameDef, Idle = 1, Click, fullHappy, fullAngry, fullGrow, Ready, Attack, Attacked, Wound, Skill, Special);

} // namespace game
