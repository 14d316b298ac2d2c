/*
 * Lays records out one after another in one direction and gives cells only to those near the
 * visible window. init() and refreshList() take the records, layOutAgain() measures them and sizes
 * the content, and updateScrollCell() hands cells out and takes them back as the content moves.
 * ends_ holds how far from the beginning records end, and span() turns that into content
 * coordinates. A place is a position in the list from 0, and turned_ tells which record stands at
 * the first one when the list loops; indices from 1 name records.
 */
#include "app/game/commonView/lists/commonScrollView.h"

#include "engine/layout/Container.h"
#include "engine/node/Easing.h"

namespace game {

commonScrollView::commonScrollView(Node &scrollView) : View(scrollView), scrollSize_(scrollView.getContentSize())
{
	view().addScrollEventListener([this](ScrollView &of, ScrollEvent event) {
		if (auto heard = event_)
			heard(of, event);
		onScroll(event);
	});
}

commonScrollView::~commonScrollView() = default;

void commonScrollView::addPart(std::unique_ptr<ListPart> part)
{
	parts_.push_back(std::move(part));
}

// --- settings

void commonScrollView::setVisbileShowScale(std::optional<double> before, std::optional<double> after)
{
	showBefore_ = before.value_or(showBefore_);
	showAfter_ = after.value_or(showAfter_);
}

void commonScrollView::setContentOffsetH(double points, bool refreshes)
{
	contentOffsetH_ = points;
	if (refreshes)
		layOutAgain();
}

void commonScrollView::setInnerSize(Size size)
{
	scrollSize_ = size;
	view().setInnerContainerSize(size);
}

void commonScrollView::resizeContentSize(Size size)
{
	Point at = view().getInnerContainerPosition();
	view().setContentSize(size);
	Size inner = view().getInnerContainerSize();
	// A view 500 high over a content of 1200 allows -700 to 0; over a shorter content both bounds
	// are 0.
	view().setInnerContainerPosition({std::clamp(at.x, std::min(0.0, size.width - inner.width), 0.0),
									  std::clamp(at.y, std::min(0.0, size.height - inner.height), 0.0)});
}

void commonScrollView::setScrollTouchEnabled(bool enabled)
{
	view().setTouchEnabled(enabled && !options_.isDisableSlide);
}

// --- records

void commonScrollView::init(Cells cells, const Options &options)
{
	recycleAll();
	options_ = options;
	view().setTouchEnabled(!options.isDisableSlide);
	refreshList(std::move(cells));
}

void commonScrollView::refreshList(Cells cells, bool destroysCells)
{
	bool isOtherType = cells.type != cells_.type;
	// Cells go back while cells_ and turned_ are still the old ones, as kindOf() needs both to put
	// them under the right kind.
	recycleAll(destroysCells);
	if (isOtherType)
		spare_.destroy();
	lastIndex_ = 0;
	ends_.clear();
	turned_ = 0;
	cells_ = std::move(cells);
	layOutAgain();
}

void commonScrollView::recycleAll(bool destroysCells)
{
	auto cells = std::exchange(linked_, {});
	for (auto link = cells.rbegin(); link != cells.rend(); ++link) { // each comes back to its place, also under a finger
		if (auto &[index, cell] = *link; destroysCells && cell)
			cell->removeFromParent();
		else
			giveBack(cell, index);
	}
	lastOffset_.reset();
}

void commonScrollView::giveBack(const Ref<Node> &cell, size_t index)
{
	if (!cell) // somebody has destroyed it
		return;
	for (auto &part : parts_)
		part->onGiveBack(*cell, index);
	spare_.give(cell, kindOf(index));
}

void commonScrollView::measure()
{
	ends_.clear();
	double end = 0;
	// Sizes of 100, 50 and 80 give ends of 100, 150 and 230. Without a fixed size or a measure
	// function, a real cell is filled for each record at each layout.
	for (size_t index = 0; index < cells_.count; index++) {
		Size size;
		if (options_.fixedNodeSize) {
			size = *options_.fixedNodeSize;
		} else if (cells_.measure) {
			size = cells_.measure(index);
		} else {
			Ref<Node> cell = takeCell(index);
			cells_.fill(*cell, index);
			forceDoLayout(*cell);
			size = cell->getContentSize();
			spare_.give(cell, kindOf(index));
		}
		ends_.push_back(end += along(size));
	}
}

void commonScrollView::layOutAgain()
{
	if (cells_.count == 0)
		return;
	recycleAll();
	measure();
	bool isRight = options_.nodeDirection == Direction::right, isTop = options_.nodeDirection == Direction::top;
	double room = 0;
	for (auto &part : parts_)
		room += part->roomAtEnd();
	double before = isHorizontal() ? (isRight ? options_.paddingRight : options_.paddingLeft)
					: isTop        ? options_.paddingTop
								   : options_.paddingBottom;
	double after = isHorizontal() ? (isRight ? options_.paddingLeft : options_.paddingRight)
				   : isTop        ? options_.paddingBottom
								  : options_.paddingTop;
	base_ = before + (isTop || isRight ? contentOffsetH_ : 0);
	double length = base_ + ends_.back() + room + after, seen = seen_ = along(view().getContentSize());
	bool isAtEnd = options_.nodeDirection == Direction::bottom || (options_.nodeDirection == Direction::left && options_.parent);
	// In a view of 500, records of 300 with paddings of 20 below and 10 above are 330 long; base_
	// grows from 20 to 190, so the last one ends at 490, 10 below the top.
	if (length < seen && isAtEnd)
		base_ += seen - length; // a short one stands at the top, or at the right, all the same
	length = std::max(length, seen);

	// Sizing and moving the content can raise scroll events; while this is set onScroll() ignores
	// them, or it would update cells from a half-made layout.
	isLayingOut_ = true;
	Point at = view().getInnerContainerPosition();
	double former = view().getInnerContainerSize().width, formerLength = along(view().getInnerContainerSize());
	view().setInnerContainerSize(isHorizontal() ? Size{length, scrollSize_.height} : Size{scrollSize_.width, length});
	if (isRight)
		at.x -= length - former; // its right end stays where it was, as the upper one does by itself
	if (length < formerLength) { // the end has come nearer than where it stood
		double &place = isHorizontal() ? at.x : at.y;
		place = std::clamp(place, seen - length, 0.0);
	}
	if (!isTop)
		view().setInnerContainerPosition(at);
	isLayingOut_ = false;
	for (auto &part : parts_)
		part->onLayout();
	turnLoop(true);
	updateScrollCell();
	traverseLater();
}

// The record at the far end comes to the one that is near. All places move by one, and the content against them, so that
// nothing is seen of it.
void commonScrollView::turnLoop(bool isForced)
{
	constexpr double air = 10;
	if (!options_.isLoopScroll || !options_.fixedNodeSize || ends_.empty() || ends_.size() != cells_.count ||
		!(isForced || view().isDragging()))
		return;
	double low = isHorizontal() ? options_.paddingLeft : options_.paddingBottom,
		   high = isHorizontal() ? options_.paddingRight : options_.paddingTop, record = along(*options_.fixedNodeSize),
		   length = along(view().getInnerContainerSize()), seen = along(view().getContentSize());
	// Turning needs room for the window on both sides. With records of 100, a view of 500 and no
	// paddings the content must be 700: a window at 40 turns to 140, ends at 640 and so stays
	// below the 660 that would turn it back.
	if (length < low + seen + high + 2 * record)
		return;
	size_t count = cells_.count;
	for (Span window = shown();; window = shown()) {
		int way = window.low <= record / 2 + low - air ? 1 : window.high >= length - high - record / 2 + air ? -1 : 0;
		if (way == 0)
			return;
		// In a list from the top the low end is the list's end: with 5 records step is 4, the cell
		// at place 1 goes to place 0 and turned_ goes from 0 to 1, so record 0 now belongs to
		// place 4.
		size_t step = (way > 0) != isFromHigh() ? 1 : count - 1;
		turned_ = (turned_ + count - step) % count;
		std::map<size_t, Ref<Node>> moved;
		for (auto &[place, cell] : linked_)
			moved[(place + step) % count] = cell;
		linked_ = std::move(moved);
		for (auto &[at, cell] : linked_)
			if (cell)
				place(*cell, at);
		Point shift = isHorizontal() ? Point{way * record, 0} : Point{0, way * record};
		isLayingOut_ = true;
		view().setInnerContainerPosition(view().getInnerContainerPosition() - shift);
		isLayingOut_ = false;
	}
}

commonScrollView::Span commonScrollView::span(size_t place) const
{
	double begin = base_ + (place == 0 ? 0 : ends_[place - 1]), end = base_ + ends_[place];
	if (!isFromHigh())
		return {begin, end};
	// Lists from the top or the right measure from the high end: in a content of 500 a record from
	// 10 to 110 lies at 390 to 490.
	double length = along(view().getInnerContainerSize());
	return {length - end, length - begin};
}

commonScrollView::Span commonScrollView::shown() const
{
	Point at = view().getInnerContainerPosition();
	double low = isHorizontal() ? -at.x : -at.y;
	return {low, low + along(view().getContentSize())};
}

// --- cells

void commonScrollView::updateScrollCell()
{
	if (cells_.count == 0 || ends_.size() != cells_.count)
		return;
	turnLoop();
	double seen = along(view().getContentSize());
	Span window = shown();
	lastOffset_ = window.low;
	// Both scales count from the window's low edge: with 0.5 and 1.5, a view of 500 at 1000 has
	// cells from 750 to 1750, half a view on either side.
	window = {window.low - showBefore_ * seen, window.low + showAfter_ * seen};
	// as distances from where the list begins
	double length = along(view().getInnerContainerSize());
	double from = (isFromHigh() ? length - window.high : window.low) - base_,
		   to = (isFromHigh() ? length - window.low : window.high) - base_;
	// With ends of 100, 200 and 300, a stretch from 120 to 210 gives first 1 and last 3, so the
	// records that it cuts at both edges are included.
	auto first = static_cast<size_t>(std::lower_bound(ends_.begin(), ends_.end(), from) - ends_.begin());
	auto last = std::min(cells_.count, static_cast<size_t>(std::lower_bound(ends_.begin(), ends_.end(), to) - ends_.begin()) + 1);

	// Cells are given back before new ones are taken, so that scrolling can reuse them. An entry
	// whose cell has been destroyed goes too.
	for (auto link = linked_.begin(); link != linked_.end();) {
		if (link->second && link->first >= first && link->first < last) {
			++link;
			continue;
		}
		giveBack(link->second, link->first);
		link = linked_.erase(link);
	}
	for (size_t index = first; index < last; index++) {
		Ref<Node> &cell = linked_[index];
		if (!cell) {
			cell = takeCell(index);
			cells_.fill(*cell, recordAt(index));
			// Placed after the fill, as the position depends on the cell's size, which a fill may
			// change.
			place(*cell, index);
			if (!isHorizontal())
				cell->setLocalZOrder(static_cast<int>(options_.isEarlierAbove ? cells_.count - index - 1 : index + 1));
		}
		for (auto &part : parts_)
			part->onCell(*cell, index);
	}
}

Ref<Node> commonScrollView::takeCell(size_t index)
{
	Ref<Node> cell = spare_.take(kindOf(index));
	if (!cell)
		cell = cells_.make(recordAt(index));
	Node &home = options_.parent ? *options_.parent : *view().getInnerContainer();
	if (!cell->getParent())
		home.addChild(cell);
	else if (cell->getParent() != &home)
		cell->moveTo(home);
	cell->setVisible(true);
	return cell;
}

void commonScrollView::place(Node &cell, size_t index) const
{
	Size size = cell.getContentSize();
	Span at = span(index);
	Point low =
		isHorizontal() ? Point{at.low, options_.isAtTop ? view().getContentSize().height - size.height : 0} : Point{0, at.low};
	cell.setPosition(low + Point{cell.getAnchorPoint().x * size.width, cell.getAnchorPoint().y * size.height});
}

Ref<Node> commonScrollView::getCell(int index) const
{
	auto found = has(index) ? linked_.find(placeOf(index)) : linked_.end();
	return found == linked_.end() ? Ref<Node>() : found->second;
}

NodeList commonScrollView::getChildrenByUse() const
{
	NodeList cells;
	for (auto &[index, cell] : linked_)
		if (cell && cell->isVisible())
			cells.push_back(cell);
	return cells;
}

NodeList commonScrollView::getAllNodes() const
{
	NodeList cells;
	for (auto &[index, cell] : linked_)
		if (cell)
			cells.push_back(cell);
	spare_.forEach([&](auto &cell) {
		if (cell)
			cells.push_back(cell);
	});
	return cells;
}

// --- scrolling

void commonScrollView::onScroll(ScrollEvent event)
{
	if (isLayingOut_)
		return;
	auto tell = [](const std::function<void()> &callback) {
		if (auto called = callback)
			called();
	};
	switch (event) {
	case ScrollEvent::dragBegan: tell(options_.scrollBeganCallback); break;
	case ScrollEvent::containerMoved:
		if (!isHorizontal() && along(view().getContentSize()) != seen_) // the window has another height
			layOutAgain();
		tell(options_.scrollmoveCallback);
		if (!lastOffset_ || std::abs(shown().low - *lastOffset_) >= minScrollOffset_)
			updateScrollCell();
		break;
	case ScrollEvent::autoScrollEnded:
		// A new drag or movement is under way, so this isn't rest; parts still hear of the event
		// below.
		if (view().isDragging() || view().isAutoScrolling())
			break;
		traverseLater();
		updateScrollCell();
		for (auto &part : parts_)
			part->onRest();
		tell(options_.scrollAutoEndCallback);
		break;
	default: break;
	}
	for (auto &part : parts_)
		part->onScroll(event);
}

void commonScrollView::traverseLater()
{
	// Restarts the delay, so that several layouts in quick succession lead to one call.
	node.unschedule(std::exchange(traverse_, 0));
	if (options_.traverseHandler)
		traverse_ = node.after(0.3, [this] {
			if (auto traverse = options_.traverseHandler)
				traverse();
		});
}

void commonScrollView::navigateToIndex(int index, double offset, std::optional<double> time)
{
	lastOffset_.reset();
	if (!has(index))
		return;
	double point = span(placeOf(index)).low + offset, seconds = time.value_or(options_.aniTime);
	double length = along(view().getInnerContainerSize()), seen = along(view().getContentSize());
	// Vertical percents count from the top, horizontal ones from the left. A point at 1200 in a
	// content of 1500 with a view of 500 gives 300 / 1000 = 30 percent down, or 700 / 1000 = 70
	// percent across.
	double percent = length <= seen ? 0 : clamp((isHorizontal() ? point - seen : length - point) / (length - seen) * 100, 0, 100);
	if (isHorizontal())
		view().scrollToPercentHorizontal(percent, seconds);
	else
		view().scrollToPercentVertical(percent, seconds);
}

void commonScrollView::scrollToWheelIndex(int index, bool quiet, bool nextFrame, std::optional<double> time)
{
	if (!has(index))
		return;
	turnLoop(true); // so that it can come to the middle
	auto go = [this, index, time] {
		// A frame later the list may have fewer records or have turned, so the index is checked
		// and its place looked up anew.
		if (!has(index))
			return;
		Span at = span(placeOf(index));
		// A view of 500 and a record of 100 give 250 + 50: the view's far edge comes 300 beyond
		// the record's low one, which puts both middles together.
		navigateToIndex(index, along(view().getContentSize()) / 2 + at.middle() - at.low, time);
	};
	if (nextFrame)
		node.after(0, go);
	else
		go();
	choose(index, quiet);
}

void commonScrollView::scrollToWheelIndexStart(int index, bool quiet, double extraOffset, std::optional<double> time)
{
	if (!has(index))
		return;
	Span at = span(placeOf(index));
	navigateToIndex(index, at.high - at.low + extraOffset, time);
	choose(index, quiet);
}

void commonScrollView::choose(int index, bool quiet)
{
	// The same index again changes nothing. quiet silences only the handler: the index is stored
	// and the pause takes place all the same.
	if (std::exchange(lastIndex_, index) == index)
		return;
	if (options_.pauseAfterChoice > 0) {
		view().setTouchEnabled(false);
		node.after(options_.pauseAfterChoice, [this] { setScrollTouchEnabled(true); });
	}
	if (quiet)
		return;
	if (auto chosen = options_.selWheelNodeHandler)
		chosen(index);
}

int commonScrollView::getNearestIndex() const
{
	double middle = shown().middle(), best = 0;
	int nearest = 1;
	for (auto &[index, cell] : linked_) {
		double away = std::abs(span(index).middle() - middle);
		// The first cell is taken whatever its distance, since best starts at 0; on a tie the
		// earlier place wins.
		if (&cell != &linked_.begin()->second && away >= best)
			continue;
		best = away;
		nearest = static_cast<int>(recordAt(index)) + 1;
	}
	return nearest;
}

int commonScrollView::getNeighbour(int index, int step) const
{
	if (!has(index))
		return index;
	// Steps go by places, not records: of 5 records with turned_ 1, index 5 stands at place 3, and
	// a step of 1 leads to place 4 and index 1. Signed, so that a step before place 0 is noticed.
	int64_t place = int64_t(placeOf(index)) + step;
	return place < 0 || place >= int64_t(cells_.count) ? index : int(recordAt(size_t(place))) + 1;
}

} // namespace game
