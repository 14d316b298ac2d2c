#pragma once

#include "engine/text/Label.h"
#include "engine/widget/ScrollView.h"

namespace game {

// A text that is all of a scroll view's content: seen from its top, and scrolled only where it is longer than the view.
inline void fitText(ScrollView &view, Label &text)
{
	Size room = view.getContentSize();
	double height = std::max(room.height, text.getContentSize().height);
	view.setInnerContainerSize({room.width, height});
	view.setTouchEnabled(height > room.height);
	text.setPositionY(height);
	view.jumpToTop();
}

} // namespace game
