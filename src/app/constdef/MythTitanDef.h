#pragma once

#include "engine/base/Enum.h"

// The titan event. A titan's id is his element's number here; difficulties are 1 easy, 2 normal, 3 hard.
namespace game::MythTitanDef {

ENUM(CampType, Fire = 1, Holy, Dark, Nature, Ice);
ENUM(RankType, PERSONAL = 1, ALLIANCE);
ENUM(ActivityStage, NOTICE = 1, BEGIN, SETTLE, END);

} // namespace game::MythTitanDef
