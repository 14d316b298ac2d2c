#pragma once

#include "engine/base/Enum.h"

// Making and researching things.
namespace game::produceDef {

ENUM(PageType, ALL = 0, GUIDE, MEDECINE, SCROLL, STONE);
ENUM(SynthesisType, Research = 1, Craft);
ENUM(ShowType, Research = 1, Produce, Recovery, Fuse);
ENUM(Category, All = 1, Produce, Recovery, Fuse);

namespace ImgAddCount {
inline constexpr const char *Single = "round_public_06.png", *Ten = "round_public_07.png";
}

} // namespace game::produceDef
