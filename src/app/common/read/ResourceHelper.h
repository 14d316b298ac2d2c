#pragma once

#include "app/common/ItemInfo.h"

#include <string>

namespace game::ResourceHelper {

std::string GetResourceImg(const ItemInfo &thing); // the picture of anything that is won, paid or shown

} // namespace game::ResourceHelper
