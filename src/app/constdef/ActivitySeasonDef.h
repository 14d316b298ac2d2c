#pragma once

#include "engine/base/Enum.h"

// The seasonal events and their pass.
namespace game::ActivitySeasonDef {

ENUM(TypeID, SUMMERLOVE = 920100510, HALLOWEEN, CHRISTMAS, SPRING = 940000001);
ENUM(ActivityStage, NOTICE = 1, BEGIN, SETTLE, END);
ENUM(BattlePassGiftType, FREE = 1, JUNIOR, SENIOR); // the tracks of rewards

} // namespace game::ActivitySeasonDef
