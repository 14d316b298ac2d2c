/*
 * Turns a scroll view into a wheel that comes to rest on a record and shrinks and fades its cells
 * towards the edges. onCell styles a cell by its distance from the middle, while the end of a drag
 * and a tap each choose an index and scroll to it. These indexes count from 1, unlike the one
 * given to onCell.
 */
#include "app/game/commonView/ListWheel.h"

#include "app/constdef/wholeDefine.h"
#include "engine/node/Easing.h"

namespace game {


namespace {

constexpr double tapDistance = 8, turnTime = 0.2;

} // namespace

// The offset limit is set for each list; inertia and taps are changed only for a wheel.
ListWheel::ListWheel(commonScrollView &of, Options options) : ListPart(of), options_(std::move(options))
{
	of.setMinScrollOffset(0);
	if (!options_.isWheel)
		return;
	of.view().setInertiaEnabled(false); // it goes from record to record
	of.view().addTouchEventListener([this](Widget &view, TouchPhase phase) {
		if (phase == TouchPhase::ended && (view.getTouchEndPosition() - view.getTouchBeganPosition()).length() <= tapDistance)
			onTap();
	});
}

// Full size in the middle; from half a view on it stays at the smallest.
void ListWheel::onCell(Node &cell, size_t index)
{
	// A handler of the caller's replaces the whole styling below, scale and opacity included.
	if (auto update = options_.updateWheelNodeHandler) {
		update(cell);
		return;
	}
	auto content = cell.has<WheelCell>();
	if (!content)
		return;
	auto seen = list.shown();
	// The distance is capped at half the view. In a view 400 long, a cell 100 from the middle is
	// halfway out, so with a minScale of 0.6 it gets the scale 0.8.
	double half = (seen.high - seen.low) / 2, away = std::min(half, std::abs(list.span(index).middle() - seen.middle()));
	double scale = lerp(1, options_.minScale, half > 0 ? away / half : 0);
	if (list.isHorizontal())
		content->setContentOffset({}, 0);
	else
		content->setContentOffset(0, {});
	content->setContentScale(scale);
	// With a minScale of 0.5, the scale 0.575 lies halfway to the knee and gives an opacity of
	// 127.5; 0.825 lies halfway from the knee to 1 and gives 229.5.
	constexpr double knee = 0.65, dim = 0.2 * 255, clear = 0.8 * 255; // scales below the knee fade much faster
	content->setContentOpacity(scale <= knee ? lerp(dim, clear, (scale - options_.minScale) / (knee - options_.minScale))
											 : lerp(clear, 255, (scale - knee) / (1 - knee)));
}

void ListWheel::onScroll(ScrollEvent event)
{
	if (event == ScrollEvent::dragEnded && options_.isWheel)
		autoSelWheel();
}

double ListWheel::travel() const
{
	Point way = list.view().getTouchMovePosition() - list.view().getTouchBeganPosition();
	return list.isHorizontal() ? way.x : way.y;
}

void ListWheel::autoSelWheel()
{
	int index = list.getNearestIndex();
	double way = travel();
	auto &size = list.options().fixedNodeSize;
	// Only a list with a fixed cell size can switch on a short drag, and a horizontal one only if
	// the drag covers at most half a cell. With cells 100 wide and a minMoveSwitch of 20, a drag
	// of -30 goes to the next record and one of -60 just settles on the nearest.
	bool isShort = size && (!list.isHorizontal() || std::abs(way) <= size->width / 2);
	if (options_.isMoveSwitch && isShort && std::abs(way) >= options_.minMoveSwitch) {
		int next = index + (way > 0 ? -1 : 1);
		if (next >= 1 && static_cast<size_t>(next) <= list.size())
			index = next;
	}
	list.scrollToWheelIndex(index, false, false, list.options().aniTime > 0 ? list.options().aniTime : turnTime);
}

// Beside the middle: its neighbour on that side.
void ListWheel::onTap()
{
	// Called before the checks below, so it hears of taps on an empty list too.
	if (auto clicked = options_.scrollClickEndCallback)
		clicked();
	if (list.size() == 0 || list.options().nodeDirection == gScrollViewNodeDirection::bottom_only)
		return;
	Point at = list.view().getInnerContainer()->toNode(list.view().getTouchBeganPosition());
	int index = list.getNearestIndex();
	auto middle = list.shown().middle(), along = list.isHorizontal() ? at.x : at.y, first = list.span(0).high - list.span(0).low;
	bool growsUp = list.options().nodeDirection == gScrollViewNodeDirection::left ||
				   list.options().nodeDirection == gScrollViewNodeDirection::bottom;
	// The first cell's length stands for that of the middle one. With a length of 100 and the
	// middle at 500, a tap at 540 stays on the record; one at 560 moves by 1 if indexes grow with
	// the coordinate, else by -1. A step past either end is dropped.
	int step = std::abs(along - middle) < first / 2 ? 0 : (along > middle) == growsUp ? 1 : -1;
	if (index + step >= 1 && static_cast<size_t>(index + step) <= list.size())
		index += step;
	list.scrollToWheelIndex(index, false, true, list.options().aniTime > 0 ? list.options().aniTime : turnTime);
}

} // namespace game
