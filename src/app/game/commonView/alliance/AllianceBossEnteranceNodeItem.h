#pragma once

#include "engine/node/View.h"

namespace game {

// The alliance's raid boss on the campaign's map: who has landed, what is left of him, and for how long. The layout
// AllianceBossEnteranceNode; the map says where it stands and when it is seen.
class AllianceBossEnteranceNodeItem : public View {
public:
	explicit AllianceBossEnteranceNodeItem(Node &layout);
	void show(); // fills it again
	void hide();
};

} // namespace game
