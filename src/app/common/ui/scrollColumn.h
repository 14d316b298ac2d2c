#pragma once

#include "app/common/helpers/direction.h"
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

// The same for a row: one that is wider than before is seen from where one begins to read.
inline void fitRow(ScrollView &view, Container &row)
{
	row.forceDoLayout();
	Size room = view.getContentSize();
	double width = std::max(room.width, row.getContentSize().width), former = view.getInnerContainerSize().width;
	view.setInnerContainerSize({width, room.height});
	view.setTouchEnabled(width > room.width);
	row.setPosition(width / 2, room.height / 2);
	if (width != former)
		view.jumpToPercentHorizontal(VellDFIsRA() ? 100 : 0);
}

} // namespace game::UIUtil
