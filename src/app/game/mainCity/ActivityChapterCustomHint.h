#pragma once

#include "engine/node/View.h"

namespace game {

// A bubble with the dungeon that has opened last, over the way to it. It shakes now and then.
class ActivityChapterCustomHint : public View {
public:
	using View::View;
	void setItemVisible(bool isVisible); // where none is open it stays as it is

private:
	int chapterID_ = 0; // whose picture shakes; 0: none
};

} // namespace game
