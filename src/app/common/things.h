#pragma once

#include "app/common/ItemInfo.h"

#include <vector>

namespace game {

std::vector<ItemInfo> thingsOf(const Value &list); // of a table or an answer

} // namespace game
