/*
 * Shows many records with few cells. updateScrollView takes the records, sizes the inner container
 * for all rows and calls refreshScroll, which gives cells to the records in and around the view
 * and returns the others to the pool; each move of the container does this again. linked_ maps a
 * record's index, from 0, to its cell, while the public functions count from 1. The appear
 * animation holds the refreshing back until finishAppearAction makes up for it. The jumps turn a
 * row into a container position and that into a percentage.
 */
#include "app/game/commonView/lists/commonAutoScrollList.h"

#include "app/common/gameMessageManager.h"
#include "app/game/commonView/lists/neededHeight.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"
#include "engine/node/Easing.h"
#include "engine/text/Fonts.h"

namespace game {

commonAutoScrollList::commonAutoScrollList(Node &scrollView) : View(scrollView), isRight_(fonts().isRightToLeft())
{
	view().addScrollEventListener([this](ScrollView &of, ScrollEvent event) {
		// Called through a copy, so the listener may replace itself; it hears the event before the
		// list acts on it.
		if (auto heard = event_)
			heard(of, event);
		onScroll(event);
	});
	listen(*this, "MESSAGE_LOCALIZATION_CHANGED", [this](const Value &) { renderAgain(); }); // cells have times and numbers
}

void commonAutoScrollList::setVisbileShowScale(std::optional<double> bottom, std::optional<double> top)
{
	showBottom_ = bottom.value_or(showBottom_);
	showTop_ = top.value_or(showTop_);
}

// --- content

void commonAutoScrollList::updateScrollView(Cells cells)
{
	updateScrollView(std::move(cells), Options());
}

void commonAutoScrollList::updateScrollView(Cells cells, const Options &options)
{
	// Must be asked before the recycling below, which sets the count to 0 and fills the pool.
	bool isFirst = cells_.count == 0 && spare_.empty();
	// Cells of the same type can be filled with the new records; those of another type are
	// destroyed.
	if (cells.type == cells_.type)
		recyclingAll();
	else
		resetScroll();
	if (options.appearType)
		isPlayListAni_ = isFirst || options.appearType == AppearAniType::ForceFadeAppear;
	options_ = options;
	options_.columns = std::max(1, options.columns);
	cellSize_ = options.cellSize.value_or(cells.size);
	// window divides by this height.
	if (cells.count > 0 && cellSize_.height <= 0)
		throw std::logic_error("the cells of " + node.getName() + " have no height");

	auto columns = static_cast<size_t>(options_.columns);
	// Rounded up: 7 records in 3 columns need 3 rows.
	double rows = static_cast<double>((cells.count + columns - 1) / columns);
	double height = rows * cellSize_.height + options.paddingTop + options.paddingBottom;
	node.as<NeededHeight>()->points = height;
	// The count is still 0 here, so a move that the new size brings about places no cells for the
	// old records.
	view().setInnerContainerSize({view().getContentSize().width, height});
	cells_ = std::move(cells);
	refreshScroll(options.slideIn);
	if (isPlayListAni_) {
		for (auto &[index, cell] : linked_) {
			// Makes what is inside the cell fade along with it.
			cell->setCascadeOpacityEnabledEx(true);
			cell->setOpacity(0);
		}
		runAppearAction();
	}
}

void commonAutoScrollList::recyclingAll()
{
	auto cells = std::exchange(linked_, {});
	for (auto cell = cells.rbegin(); cell != cells.rend(); ++cell) // each comes back to its place, also under a finger
		spare_.give(cell->second);
	// Until the next updateScrollView, refreshScroll has nothing to do.
	cells_.count = 0;
}

void commonAutoScrollList::resetScroll()
{
	// First into the pool, so that destroying the pool takes the shown cells too.
	recyclingAll();
	spare_.destroy();
}

void commonAutoScrollList::renderAgain()
{
	// A copy, as a fill may lead to a refresh that changes linked_.
	auto linked = linked_;
	for (auto &[index, cell] : linked)
		cells_.fill(*cell, index);
}

// --- places

// Where the cell's anchor stands. Rows go down from the top; a cell is in the middle of its column.
Point commonAutoScrollList::slot(size_t index) const
{
	// A record without a place of its own falls back to the grid.
	if (auto own = options_.pos ? options_.pos(static_cast<int>(index) + 1) : std::nullopt)
		return *own;
	auto columns = static_cast<size_t>(options_.columns), row = index / columns, column = index % columns,
		 last = cells_.count % columns;
	auto [w, h] = cellSize_;
	double width = view().getInnerContainerSize().width, count = static_cast<double>(columns), left;
	if (options_.isCenter && last != 0 && index >= cells_.count - last) {
		// A width of 640 with 3 columns of 200 leaves gaps of 20; a last row of 2 is then 420 wide
		// and begins at 110. A remainder is possible from 2 columns on, so the divisor isn't 0.
		double gap = (width - count * w) / (count - 1), group = static_cast<double>(last) * (w + gap) - gap;
		size_t place = options_.slideIn ? last - 1 - column : column; // those that slide in fill it from the right
		left = (width - group) / 2 + static_cast<double>(place) * (w + gap);
	} else {
		// Width 640, margin 20, 3 columns and cells of 180: each column has 200, and the cells
		// begin at 30, 230 and 430.
		left = (static_cast<double>(column) + 0.5) * (width - 2 * margin_) / count + margin_ - w / 2;
	}
	// Mirrors the place: 30 in the example becomes 430.
	if (isRight_)
		left = width - left - w;
	return {left + cells_.anchor.x * w,
			innerHeight() - options_.paddingTop - static_cast<double>(row + 1) * h + cells_.anchor.y * h};
}

// The records that have cells: from the first to before the second.
std::pair<size_t, size_t> commonAutoScrollList::window() const
{
	if (options_.pos)
		return {0, cells_.count};
	double h = cellSize_.height, height = view().getContentSize().height, low = -view().getInnerContainerPosition().y;
	double end = innerHeight() - options_.paddingTop; // the first row's upper edge
	// Both shares count from the view's lower edge, so 1.5 reaches half a view above the top. With
	// rows of 100, a view of 600, an inner height of 2000 and low at 400, rows 10 to 15 are in
	// view, and 6 to 18 get cells. At least one row below is included.
	double from = (end - low - height * showTop_) / h - 1, to = (end - low + std::max(height * showBottom_, h)) / h;
	auto rows = [&](double row) {
		// Limited before the cast, since a negative number has no valid size_t.
		return static_cast<size_t>(clamp(row, 0, static_cast<double>(cells_.count))) * static_cast<size_t>(options_.columns);
	};
	return {std::min(rows(std::ceil(from)), cells_.count), std::min(rows(std::floor(to)), cells_.count)};
}

// Where records have places of their own, each is looked at.
bool commonAutoScrollList::isNear(size_t index) const
{
	if (!options_.pos)
		return true;
	double height = view().getContentSize().height, low = -view().getInnerContainerPosition().y, y = slot(index).y;
	// Compares the cell's anchor: with a view of 600 and low at 400, from 100 to 1300 at the
	// default shares.
	return y >= low - height * showBottom_ && y <= low + height * showTop_;
}

void commonAutoScrollList::refreshScroll(int actType)
{
	if (cells_.count == 0)
		return;
	auto [first, last] = window();
	// Gives back first, so the cells that have left can serve the records that come in during the
	// same pass.
	std::erase_if(linked_, [&, from = first, to = last](auto &link) {
		if (link.second && link.first >= from && link.first < to && isNear(link.first))
			return false;
		spare_.give(link.second);
		return true;
	});
	// The count is read on each turn because a fill may empty the list.
	for (size_t index = first; index < last && index < cells_.count; index++) {
		if (!isNear(index))
			continue;
		auto found = linked_.find(index);
		if (found != linked_.end()) {
			// A cell that stays is placed again but not filled, which keeps scrolling cheap.
			place(*found->second, index, actType);
			continue;
		}
		Ref<Node> cell = takeCell(index);
		place(*cell, index, actType);
		auto z = static_cast<int>(index) + 1;
		// Of 10 records the first gets 9 and the last 0, unless later cells are to lie on top.
		cell->setLocalZOrder(options_.zOrderType == zOrderTypeDef::topToBottom ? z : static_cast<int>(cells_.count) - z);
		// Entered before the fill, so that the fill can already find its cell by index.
		linked_[index] = cell;
		cells_.fill(*cell, index);
	}
}

Ref<Node> commonAutoScrollList::takeCell(size_t index)
{
	Ref<Node> cell = spare_.take();
	if (cell) {
		// A spare cell may have been given back in the middle of fading or moving.
		cell->setOpacity(255);
		cell->stopAllActions();
	} else {
		cell = cells_.make(index);
		// A cell that its maker has already put somewhere stays there.
		if (!cell->getParent())
			view().addChild(cell);
	}
	cell->setVisible(true);
	return cell;
}

void commonAutoScrollList::place(Node &cell, size_t index, int actType)
{
	constexpr double secondsEach = 0.05;
	// A move still running would carry the cell away from its new place.
	cell.stopAllActions();
	Point at = slot(index) + childOffset_;
	if (actType) {
		double away = director().screen().size.width;
		cell.setPosition(at + Point{actType == actDirDef::left ? -away : away, 0});
		// All start one screen width away and arrive in turn: the first after 0.05 seconds, the
		// tenth after 0.5.
		cell.run(moveTo(secondsEach * static_cast<double>(index + 1), at));
	} else if (cell.getPosition() != at) {
		cell.setPosition(at);
	}
}

void commonAutoScrollList::onScroll(ScrollEvent event)
{
	if (bar_ && (event == ScrollEvent::containerMoved ||
				 (event == ScrollEvent::autoScrollEnded && bar_->node->getOpacity() == 0))) // it shows once more where it stands
		moveBar();
	// A refresh now would stop the cells' actions. The move and bottom callbacks are silent for
	// that time too.
	if (isListAniRunning_)
		return;
	if (event == ScrollEvent::containerMoved) {
		// Pausing holds back the placing of cells, while the move callback is still told.
		if (!isPaused_)
			refreshScroll();
		if (auto moved = move_)
			moved();
	} else if (event == ScrollEvent::bouncedBottom) {
		if (auto atBottom = bottom_)
			atBottom();
	}
}

// --- what is shown

Ref<Node> commonAutoScrollList::getChildByIndex(int index) const
{
	// An index below 1 is sorted out before the cast, which would turn it into a huge number.
	auto found = index < 1 ? linked_.end() : linked_.find(static_cast<size_t>(index) - 1);
	return found == linked_.end() ? Ref<Node>() : found->second;
}

NodeList commonAutoScrollList::getChildrenByUse() const
{
	NodeList cells;
	for (auto &[index, cell] : linked_)
		cells.push_back(cell);
	return cells;
}

Ref<Node> commonAutoScrollList::getChildByUseMatch(const std::function<bool(Node &)> &match) const
{
	for (auto &[index, cell] : linked_)
		if (match(*cell))
			return cell;
	return {};
}

int commonAutoScrollList::getTopIndex() const
{
	// The content's y at the view's upper edge. Looking at the first cell of each row is enough,
	// so with 3 columns the answer is 1, 4, 7 and so on, or 0.
	double top = view().getContentSize().height - view().getInnerContainerPosition().y;
	for (size_t index = 0; index < cells_.count; index += static_cast<size_t>(options_.columns))
		if (slot(index).y <= top)
			return static_cast<int>(index) + 1;
	return 0;
}

// --- bringing a record into view

double commonAutoScrollList::rowAtTop(int index) const
{
	int row = (std::max(1, index) - 1) / options_.columns;
	// View height less inner height is the container's y at the very top. With 600 and 2000 that
	// is -1400, and record 4 in one column, three rows of 100 down, needs -1100.
	return view().getContentSize().height - innerHeight() + childOffset_.y + row * cellSize_.height;
}

double commonAutoScrollList::rowInMiddle(int index) const
{
	// In that example -1350, which puts the middle of the row at 300 in the view.
	return rowAtTop(index) - view().getContentSize().height / 2 + cellSize_.height / 2;
}

double commonAutoScrollList::percentOf(double contentY) const
{
	double hidden = innerHeight() - view().getContentSize().height;
	// The top, -1400 of 1400 hidden, gives 0 percent, y 0 gives 100, and -1100 about 21. Content
	// that fits has nothing hidden and must not be divided by.
	return hidden > 0 ? (1 + contentY / hidden) * 100 : 0;
}

double commonAutoScrollList::getScrollIndexToBottomPercentY(int index) const
{
	return percentOf(rowAtTop(index) - view().getContentSize().height + cellSize_.height);
}

void commonAutoScrollList::_jumpIndexToTop(int index)
{
	view().jumpToPercentVertical(percentOf(rowAtTop(index)));
}
void commonAutoScrollList::_jumpIndexToBottom(int index)
{
	view().jumpToPercentVertical(getScrollIndexToBottomPercentY(index));
}

void commonAutoScrollList::_jumpIndexToContent(int index, Point offset)
{
	view().jumpToPercentVertical(std::max(0.0, percentOf(rowInMiddle(index) + offset.y))); // the first rows: to the top
}

void commonAutoScrollList::_scrollIndexToTop(int index, double time, bool attenuated)
{
	view().scrollToPercentVertical(percentOf(rowAtTop(index)), time, attenuated);
}

void commonAutoScrollList::_scrollIndexToContent(int index, double time, bool attenuated)
{
	view().scrollToPercentVertical(percentOf(rowInMiddle(index)), time, attenuated);
}

void commonAutoScrollList::jumpIndexToContent(int index, Point offset)
{
	// The position is worked out when the call runs, so a change of the content before then
	// counts.
	node.after(0, [this, index, offset] { _jumpIndexToContent(index, offset); });
}

void commonAutoScrollList::delayJumpIndexToTop(int index, double delay)
{
	node.after(delay, [this, index] { _jumpIndexToTop(index); });
}

void commonAutoScrollList::delayJumpIndexToBottom(int index, double delay)
{
	node.after(delay, [this, index] { _jumpIndexToBottom(index); });
}

void commonAutoScrollList::scrollIndexToTop(int index, double time, bool attenuated, double delay)
{
	node.after(delay, [this, index, time, attenuated] { _scrollIndexToTop(index, time, attenuated); });
}

void commonAutoScrollList::scrollIndexToContent(int index, double time, bool attenuated)
{
	node.after(0, [this, index, time, attenuated] { _scrollIndexToContent(index, time, attenuated); });
}

// --- the first look

void commonAutoScrollList::runAppearAction()
{
	int count = static_cast<int>(cells_.count), start = options_.appearStartIndex;
	int fitting = cellSize_.height > 0 ? static_cast<int>(view().getContentSize().height / cellSize_.height) : count;
	// The last records can't get to the top: of 20 with 6 fitting, a start of 18 becomes 15, and
	// 15 to 20 fill the view.
	if (fitting < count && count - fitting < start)
		start = count - fitting + 1;
	if (start <= 1) {
		view().jumpToTop();
		showCells(1);
		return;
	}
	for (auto &[index, cell] : linked_)
		cell->setOpacity(options_.appearStartOpacity);
	node.unschedule(appearing_);
	// The same handle later holds the end of the animation, so finishAppearAction can cut short
	// either stage.
	appearing_ = node.after(0, [this, start] {
		_jumpIndexToTop(start);
		showCells(start);
	});
}

void commonAutoScrollList::showCells(int start)
{
	constexpr double fadeTime = 0.3, frame = 0.016;
	double moveTime = options_.moveTime, wait = options_.appearDelayTime, h = cellSize_.height;
	// Cells further than one and a half views below the starting row's top aren't animated;
	// finishAppearAction makes them visible.
	double end = innerHeight() - 1.5 * view().getContentSize().height - (start - 1) * h;
	isListAniRunning_ = true;
	for (auto &[index, cell] : linked_) {
		Point to = slot(index) + childOffset_;
		if (to.y < end)
			continue;
		cell->stopAllActions();
		cell->setOpacity(options_.appearStartOpacity);
		cell->setPosition(to - Point{0, h * options_.appearShiftScale});
		cell->run(sequence({delay(wait), together({fadeTo(fadeTime, 255), moveTo(moveTime, to)})}));
		// The delays add up over the cells up to the fourth after the start. By default the first
		// five move for 0.15, 0.155, 0.165, 0.18 and 0.2 seconds, and the rest for 0.225.
		if (int number = static_cast<int>(index) + 1; number <= start + 4) {
			moveTime += number * options_.moveDelayTime;
			wait += number * options_.appearDelayTime;
		}
	}
	node.unschedule(appearing_);
	// Uses the sums left by the loop, which are those of the last cells, and one frame more.
	appearing_ = node.after(std::max(moveTime, fadeTime) + wait + frame, [this] { finishAppearAction(); });
}

void commonAutoScrollList::finishAppearAction()
{
	// Nothing is pending, so a second call doesn't run the callback again.
	if (!appearing_)
		return;
	node.unschedule(std::exchange(appearing_, 0));
	isPlayListAni_ = isListAniRunning_ = false;
	for (auto &[index, cell] : linked_)
		cell->setOpacity(255);
	// Also stops cells that are still rising and puts them in their places.
	refreshScroll(); // it may have been moved meanwhile
	// A copy, since the callback may fill the list anew and so replace options_.
	if (auto finished = options_.finishCallback)
		finished();
}

// --- the bar beside the list, which shows itself while the list moves

void commonAutoScrollList::openSlider(const Ref<Node> &bar, Color color, double offsetX, double opacity)
{
	if (!bar)
		return;
	Size size = bar->getContentSize(); // its length comes first: it is turned
	// The track is for the bar's middle: a bar 100 long in a view of 600 goes from 50 to 550.
	bar_ = Bar{bar, size, offsetX, opacity, size.width / 2, view().getContentSize().height - size.width / 2};
	bar->setColor(color);
	bar->setOpacity(0);
	bar->setRotation(90);
}

void commonAutoScrollList::moveBar()
{
	constexpr double fromEdge = 10, fadeTime = 0.5, shortest = 0.05;
	Size size = view().getContentSize();
	double range = innerHeight() - size.height, track = bar_->high - bar_->low, y = view().getInnerContainerPosition().y;
	if (range <= 0 || track <= 0) {
		bar_->node->setOpacity(0);
		return;
	}
	double beyond = y > 0 ? y : std::max(0.0, -range - y); // pulled past an end, the bar gets shorter there
	// Taken from the first length, not the node's present one, or the bar would shrink further
	// with each move. A pull of 125 on a track of 500 leaves three quarters.
	double length = bar_->size.width * std::max(1 - beyond / track, shortest);
	// Past an end the bar's outer tip stays at the view's edge; between them, y from 0 to -range
	// maps to low to high.
	double at = y > 0 ? length / 2 : beyond > 0 ? size.height - length / 2 : bar_->low - track / range * y;
	bar_->node->setContentSize(length, bar_->size.height);
	bar_->node->setAnchorPoint({0.5, 0});
	// The list's lower-left corner in its parent's coordinates, so the bar must stand in the same
	// parent.
	Point corner = node.getPosition() - Point{node.getAnchorPoint().x * size.width, node.getAnchorPoint().y * size.height};
	bar_->node->setPosition(corner + Point{size.width - fromEdge + bar_->offsetX, at});
	// Each move starts the fading over, so the bar stays visible until the list rests.
	bar_->node->stopAllActions();
	bar_->node->setOpacity(bar_->opacity);
	bar_->node->run(fadeTo(fadeTime, 0));
}

} // namespace game
