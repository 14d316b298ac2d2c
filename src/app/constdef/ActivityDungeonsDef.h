#pragma once

#include "engine/base/Enum.h"

namespace game::ActivityDungeonsDef {

ENUM(itemType, Normal = 1, Season, Challenge, Titan); // an entry of the dungeon list

} // namespace game::ActivityDungeonsDef
