/*
 * Numbers three states of a text from 1.
 */
#pragma once

#include "engine/base/Enum.h"

namespace game::CollectDef {

ENUM(StateTextType, NOTENOUGH = 1, FULL, NORMAL);

} // namespace game::CollectDef
