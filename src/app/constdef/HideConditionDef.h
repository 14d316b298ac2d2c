#pragma once

#include "engine/base/Enum.h"

// Conditions that hide a thing until they are met, and the text that tells of them.
namespace game::HideConditionDef {

ENUM(ConfigID, HASOFFSPRING = 1001);
inline constexpr auto LockTipDesc = lookup<int, int>({{ConfigID::HASOFFSPRING, 100090}});

} // namespace game::HideConditionDef
