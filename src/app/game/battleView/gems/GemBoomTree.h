#pragma once

#include "app/game/gameFlow/gamePlay/battle/ClientGemBoard.h"

namespace game {

// Who takes whom along when gems burst: special gems reach others, and the special ones among these carry on. A gem that
// several reach has its effect once, with the first one that reached it; its other nodes are leaves.
struct GemBoomTree {
	GemPtr gem;
	std::vector<GemBoomTree> reached; // in the order in which they are hit
	double angle = 0;                 // to it from the gem that takes all of its element: degrees, clockwise from above
	bool isActive = false;            // shows the effect of its gem
	bool throwsLightning = false;     // the first gem of its element that takes all of that element

	// One tree for each special gem that went off by itself. triggered: all that went off, as the rules tell them.
	static std::vector<GemBoomTree> grow(const ClientGemBoard &board, const std::vector<GemPtr> &boomList,
										 const Value &triggered);
};

} // namespace game
