#pragma once

#include "engine/node/View.h"

namespace game {

// The box that comes again and again beyond the last level of the path of prosperity: what it holds, how far the next one is, and
// a button for those that wait.
class PathProsperityFiftyItem : public View {
public:
	explicit PathProsperityFiftyItem(Node &box);
	void updateViewData();
};

} // namespace game
