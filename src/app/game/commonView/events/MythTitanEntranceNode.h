#pragma once

#include "engine/node/View.h"

namespace game {

// The picture that leads to the titan event, wherever a screen has the layout of its name. It stays as it is until it is updated.
class MythTitanEntranceNode : public View {
public:
	explicit MythTitanEntranceNode(Node &on);
	void update();
};

} // namespace game
