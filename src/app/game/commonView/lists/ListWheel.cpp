/*
 * Centres a list on one record at a time and shrinks and fades its cells by their distance from
 * the middle. Drags, taps and the mouse's wheel each work out a record number, counted from 1, and
 * hand it to turnTo(). onScroll() and the touch listener share isCaught_: the first notes that a
 * touch caught the list, the second clears the note and decides whether the touch was a tap.
 */
#include "app/game/commonView/lists/ListWheel.h"

#include "app/constdef/wholeDefine.h"
#include "engine/node/Director.h"
#include "engine/node/Easing.h"
#include "engine/widget/tapping.h"

namespace game {

namespace {

constexpr double turnTime = 0.2;

} // namespace

ListWheel::ListWheel(commonScrollView &of, Options options) : ListPart(of), options_(std::move(options))
{
	of.setMinScrollOffset(0);
	if (!options_.isWheel)
		return;
	of.view().setInertiaEnabled(false); // it goes from record to record
	of.view().addTouchEventListener([this](Widget &view, TouchPhase phase) {
		if (phase == TouchPhase::began)
			hasMoved_ = false;
		if ((view.getTouchMovePosition() - view.getTouchBeganPosition()).length() > tapReach)
			hasMoved_ = true; // and is no tap when it comes back
		if (phase != TouchPhase::ended && phase != TouchPhase::cancelled)
			return;
		bool hasCaught = std::exchange(isCaught_, false);
		if (phase == TouchPhase::ended && !hasMoved_)
			onTap(hasCaught);
	});
	// the content is asked before the scroll view, which would stop between two records
	director().touches().listenWheel(*of.view().getInnerContainer(),
									 [this](Point cursor, Point amount) { return onMouseWheel(cursor, amount); });
}

// Full size in the middle; from half a view on it stays at the smallest.
void ListWheel::onCell(Node &cell, size_t index)
{
	if (auto update = options_.updateWheelNodeHandler) {
		update(cell);
		return;
	}
	auto content = cell.has<WheelCell>();
	if (!content)
		return;
	auto seen = list.shown();
	double half = (seen.high - seen.low) / 2, away = std::min(half, std::abs(list.span(index).middle() - seen.middle()));
	// With minScale 0.5 and half a view of 300, a record 150 from the middle gets 0.75. A view
	// without length would divide by zero, so it counts as distance 0.
	double scale = lerp(1, options_.minScale, half > 0 ? away / half : 0);
	if (list.isHorizontal())
		content->setContentOffset({}, 0);
	else
		content->setContentOffset(0, {});
	content->setContentScale(scale);
	constexpr double knee = 0.65, dim = 0.2 * 255, clear = 0.8 * 255; // scales below the knee fade much faster
	// A scale of 0.75 gives about 219. With the default minScale of 0.9 the steep part is never
	// reached and the opacity stays above 240.
	content->setContentOpacity(scale <= knee ? lerp(dim, clear, (scale - options_.minScale) / (knee - options_.minScale))
											 : lerp(clear, 255, (scale - knee) / (1 - knee)));
}

void ListWheel::onScroll(ScrollEvent event)
{
	if (event == ScrollEvent::dragBegan) // a finger that hasn't moved has caught a list that turned
		isCaught_ = std::abs(travel()) <= tapReach;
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
	auto seen = list.shown();
	double length = list.isHorizontal() ? list.view().getInnerContainerSize().width : list.view().getInnerContainerSize().height;
	// A view that reaches below 0 has passed record 1 if the list grows up, otherwise the last
	// one.
	if (list.size() > 0 && !list.options().isLoopScroll && (seen.low < 0 || seen.high > length)) // pulled beyond an end
		return turnTo((seen.low < 0) == growsUp() ? 1 : int(list.size()));
	auto &size = list.options().fixedNodeSize;
	// Past half a width the nearest record may already be the next one, and a further step would
	// skip it. With a width of 200, isMoveSwitch and the default 30, a drag of 60 to the right
	// goes one record back in a list that grows to the right.
	bool isShort = size && (!list.isHorizontal() || std::abs(way) <= size->width / 2);
	if (options_.isMoveSwitch && isShort && std::abs(way) >= options_.minMoveSwitch)
		index = list.getNeighbour(index, (way > 0) == growsUp() ? -1 : 1);
	turnTo(index);
}

void ListWheel::turnTo(int index, bool nextFrame)
{
	list.scrollToWheelIndex(index, false, nextFrame, list.options().aniTime > 0 ? list.options().aniTime : turnTime);
}

bool ListWheel::growsUp() const
{
	int direction = list.options().nodeDirection;
	return direction != gScrollViewNodeDirection::top && direction != gScrollViewNodeDirection::right;
}

// Beside the middle: its neighbour on that side.
void ListWheel::onTap(bool hasCaught)
{
	if (auto clicked = options_.scrollClickEndCallback)
		clicked();
	if (hasCaught) // it has turned to the nearest one
		return;
	if (list.size() == 0 || list.options().nodeDirection == gScrollViewNodeDirection::bottom_only)
		return;
	Point at = list.view().getInnerContainer()->toNode(list.view().getTouchBeganPosition());
	int index = list.getNearestIndex();
	// The first record's length stands for them all: with 100 and the middle at 500, a tap at 540
	// turns to the nearest record and one at 570 to the neighbour above or to the right.
	auto middle = list.shown().middle(), along = list.isHorizontal() ? at.x : at.y, first = list.span(0).high - list.span(0).low;
	int step = std::abs(along - middle) < first / 2 ? 0 : (along > middle) == growsUp() ? 1 : -1;
	turnTo(list.getNeighbour(index, step), true);
}

bool ListWheel::onMouseWheel(Point cursor, Point amount)
{
	ScrollView &view = list.view();
	if (list.size() == 0 || !view.isTouchEnabled() || view.isDragging() || !view.isShown() || !view.hits(cursor))
		return false;
	double way = !list.isHorizontal() ? amount.y : amount.x != 0 ? amount.x : -amount.y;
	// A turn the other way drops the saved part of a notch, which it would otherwise have to undo
	// first.
	if (way * notches_ < 0)
		notches_ = 0;
	notches_ += way;
	// The event is used up even without a step, so that the scroll view doesn't move by it.
	if (std::abs(notches_) < 1)
		return true;
	int index = list.getChosenIndex() ? list.getChosenIndex() : list.getNearestIndex();
	// Three events of 0.4 add up to 1.2, which makes one step and leaves 0.2 for later.
	for (double notch = notches_ > 0 ? 1 : -1; std::abs(notches_) >= 1; notches_ -= notch)
		index = list.getNeighbour(index, (notch > 0) == growsUp() ? 1 : -1);
	turnTo(index);
	return true;
}

} // namespace game
