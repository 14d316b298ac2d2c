#pragma once

#include "app/common/ItemInfo.h"
#include "engine/node/View.h"

#include <functional>

namespace game {

// Boxes on the layout "MonthPresentsView" show a present for each of the first days on which somebody comes. What waits glows,
// and can't be tapped again while its answer is under way.
struct PresentDay {
	ItemInfo thing;
	bool waits = false, isTaken = false;
	std::function<void()> take = {};
};
void showPresentDays(const View &box, const std::vector<PresentDay> &days);

} // namespace game
