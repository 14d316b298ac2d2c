#pragma once

#include "engine/base/Value.h"

// Enemies, bosses among them: {name or nickname, faction, manaShow, bodyScale, dieType, monsterType, ...}.
namespace game::monsterStateRead {

Value getCfg(int id); // nothing for an unknown one
int getMonsterAvatarID(int id);
Value getName(int id); // its text's id, or a plain name

} // namespace game::monsterStateRead
