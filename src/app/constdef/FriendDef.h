#pragma once

#include "engine/base/Enum.h"

// How friends are sorted, looked for and let in.
namespace game::FriendDef {

ENUM(SortType, STATE = 1, ID, ONLINETIME, GETTIME); // who is here; by uid; who was here last; whose gift waits
ENUM(FindModeType, ID = 1, NAME);
ENUM(ApplyHandleType, AGREE = 1, IGNORE, AGREEALL, IGNOREALL); // applications

} // namespace game::FriendDef
