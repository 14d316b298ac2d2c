#pragma once

#include "engine/base/Enum.h"
#include "engine/base/Value.h"

#include <functional>

// Making and researching things.
namespace game::produceDef {

ENUM(PageType, ALL = 0, GUIDE, MEDECINE, SCROLL, STONE);
ENUM(SynthesisType, Research = 1, Craft);
ENUM(ShowType, Research = 1, Produce, Recovery, Fuse);
ENUM(Category, All = 1, Produce, Recovery, Fuse);

namespace ImgAddCount {
inline constexpr const char *Single = "round_public_06.png", *Ten = "round_public_07.png";
}

// The items that the player has and may spend for a recipe's optional cost, by id. Its first entry lists the
// conditions {item type, rarity}.
std::vector<int> countCostItemList(const Value &optionalConsume, const std::function<int64_t(int itemID)> &getItemNum);
// How many times a list of costs {type, id, count} can be paid; nothing for an empty one.
std::optional<int64_t> countMinResCostCount(const Value &synthesisItem, const std::function<int64_t(int type, int id)> &owned);

} // namespace game::produceDef
