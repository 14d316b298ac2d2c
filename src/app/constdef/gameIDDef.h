#pragma once

#include "engine/base/Enum.h"

namespace game {

// What an item without a picture shows.
namespace gDefaultPNG {
inline constexpr const char *NONE = "icon_item_common.png";
}

} // namespace game
