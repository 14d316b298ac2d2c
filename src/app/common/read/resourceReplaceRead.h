#pragma once

#include "app/common/ItemInfo.h"

// What somebody gets who already has a thing of which nobody needs two.
namespace game::resourceReplaceRead {

std::vector<ItemInfo> getReplaceList(int type, int64_t id); // empty: the thing simply comes again

} // namespace game::resourceReplaceRead
