/*
 * Numbers the rankings: the first three run from 1 to 3, MINIGAME_TYPE is 9.
 */
#pragma once

#include "engine/base/Enum.h"

namespace game::RankDef {

ENUM(RankType, POWER_TYPE = 1, TROPHY_TYPE, ALLIANCE_TYPE, MINIGAME_TYPE = 9);

} // namespace game::RankDef
