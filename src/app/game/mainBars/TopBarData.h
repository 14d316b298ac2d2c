#pragma once

#include "engine/base/Value.h"

#include <optional>
#include <vector>

namespace game {

// What the main top bar shows over a screen.
struct TopBarData {
	// 1: resources alone, over a city or map; 2 to 4: title, way back and resources, on cloth, 3 on a dark band;
	// 5: the way back alone. 0 is 1.
	int nStyle = 0;
	Value sTitle = "";                  // plain or deferred
	std::vector<int64_t> resType = {};  // ids of resources and items, from left to right
	std::optional<int> detailType = {}; // a row of the introductions, behind the question mark
	bool hasBack = true;                // off where the screen has a way back of its own
	bool isSwallowRes = false;          // amounts change when what was won has flown there, not before
};

} // namespace game
