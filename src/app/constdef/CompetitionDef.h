/*
 * Numbers the two sides: 1 is one's own, 2 the opponent's.
 */
#pragma once

#include "engine/base/Enum.h"

namespace game::CompetitionDef {

ENUM(TeamType, TeamSelf = 1, TeamOpponent);

} // namespace game::CompetitionDef
