/*
 * Separate numberings for monsters: Boss is 2 in GroupMonsterType but 3 in DieType, so their
 * values can't be exchanged.
 */
#pragma once

#include "engine/base/Enum.h"

namespace game::MonsterDef {

ENUM(GroupMonsterType, Monster = 1, Boss);
ENUM(MonsterType, Normal = 1, Titan = 5, MythTitan);
ENUM(BossType, Invate = 1); // an invading boss
ENUM(DieType, Normal = 1, Elite, Boss, Dissolve);

} // namespace game::MonsterDef
