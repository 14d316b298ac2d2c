#pragma once

#include "server/ResourceEnum.h"

#include <algorithm>
#include <vector>

namespace server {

// Whether another pack is of use to a lord who owns so many of them, by what it lets him choose from. One of looks alone isn't,
// once he has them all, or will with the packs in his bag. The server sells by it, and the client's cards say so.
template <class Thing> bool isPackWanted(const std::vector<Thing> &choice, int64_t owned, const auto &isHis)
{
	auto isLook = [](const Thing &one) { return one.type == serverEnum::ResourceTypeEnum::SKIN; };
	return choice.empty() || !std::ranges::all_of(choice, isLook) ||
		   std::ranges::count_if(choice, isHis) + owned < std::ssize(choice);
}

} // namespace server
