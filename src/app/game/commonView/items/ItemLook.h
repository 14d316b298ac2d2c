#pragma once

#include "app/common/ItemInfo.h"

#include <string>
#include <vector>

namespace game {

// How a thing is drawn: which layout, which pictures in it, how many stars, how its count is written. Every cell that
// shows a thing asks here, so a new kind of thing is one case in the .cpp and at most one layout.
struct ItemLook {
	struct Picture {
		const char *node;
		std::string frame; // "": the node is hidden
	};
	std::string prefab; // "": there is nothing to draw
	std::vector<Picture> pictures = {};
	int stars = 0;
	int level = 0;          // with which a hero comes; 0: not shown
	Value limitTime = {};   // of what doesn't last: how long, a text
	std::string count = {}; // "": not shown

	static ItemLook of(const ItemInfo &thing);
};

} // namespace game
