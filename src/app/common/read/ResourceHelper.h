#pragma once

#include "app/common/ItemInfo.h"

#include <string>

namespace game::ResourceHelper {

std::string GetResourceImg(const ItemInfo &thing); // the picture of anything that is won, paid or shown
Value getName(const ItemInfo &thing);              // its text's id
Value getDesc(const ItemInfo &thing);              // what it is, likewise

int64_t GetResourceValue(const ItemInfo &thing); // how many the player has of it
bool haveResource(int type, int64_t id);         // at least one

} // namespace game::ResourceHelper
