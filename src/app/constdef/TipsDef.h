/*
 * Gives a tip kind a number, beginning at 1 for ACTIVITY_CHAPTER.
 */
#pragma once

#include "engine/base/Enum.h"

namespace game {

ENUM(TipsDef, ACTIVITY_CHAPTER = 1);

} // namespace game
