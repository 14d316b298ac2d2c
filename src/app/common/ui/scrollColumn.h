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

// What is read from the right in some languages begins there: a place in a strip so far from its beginning, and what of it is
// seen first and last.
inline double fromBeginning(const ScrollView &view, double x)
{
	return VellDFIsRA() ? view.getInnerContainerSize().width - x : x;
}
inline void jumpToBeginning(ScrollView &view)
{
	VellDFIsRA() ? view.jumpToRight() : view.jumpToLeft();
}
inline void jumpToEnd(ScrollView &view)
{
	VellDFIsRA() ? view.jumpToLeft() : view.jumpToRight();
}
inline void scrollToEnd(ScrollView &view, double seconds)
{
	view.scrollToPercentHorizontal(VellDFIsRA() ? 0 : 100, seconds, false);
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
		jumpToBeginning(view);
}

} // namespace game::UIUtil
