#pragma once

#include "engine/base/Value.h"

// What carriages take abroad.
namespace game::diplomacyRead {

Value getTrbuteCfg(int tributeID); // {tributeStar, timeNeed: seconds}; nothing for an unknown one

} // namespace game::diplomacyRead
