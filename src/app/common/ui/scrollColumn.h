#pragma once

#include "engine/layout/Container.h"
#include "engine/widget/ScrollView.h"

namespace game::UIUtil {

// A column of the layout that is all of a scroll view's content: it is laid out again, and can be scrolled from its top to its
// end.
inline void fitColumn(ScrollView &view, Container &column)
{
	column.forceDoLayout();
	view.setInnerContainerSize(column.getContentSize());
	column.setPositionY(view.getInnerContainerSize().height);
}

} // namespace game::UIUtil
