#pragma once

#include "engine/node/View.h"

namespace game {

// How full a resource is that has a limit, such as stamina; or that it is full. It stands on the layout of its name.
class ItemResBarNode : public View {
public:
	using View::View;
	void init(int64_t resourceID);
};

} // namespace game
