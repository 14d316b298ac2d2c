/*
 * Makes each item as large as the view and moves the container until the page current_ fills it.
 * Swipes, the wheel and scrollToPage() meet in turnTo(), which picks the page, starts the move and
 * tells of it. The flag scrolling_ makes scrollingBegan and scrollingEnded alternate, whether a
 * drag or code began the move.
 */
#include "engine/widget/PageView.h"

namespace engine {

void PageView::arrange()
{
	bool across = getDirection() == horizontal;
	Size view = getContentSize();
	NodeList pages = items(); // listeners may take some out meanwhile
	int count = static_cast<int>(pages.size());
	// Three pages 320 wide with a margin of 10 need 3 * 330 - 10 = 980. Without pages this is no
	// more than minus the margin, and the container takes the size of the view.
	double length = count * ((across ? view.width : view.height) + getItemsMargin()) - getItemsMargin();
	setInnerContainerSize(across ? Size{length, view.height} : Size{view.width, length});
	for (int i = 0; i < count; i++) {
		auto &page = pages[static_cast<size_t>(i)];
		page->setContentSize(view);
		// A page's corner is the negated container position that shows it. placeOf() reads the
		// container's size, so that had to be set before.
		Point anchor = page->isAnchorHonoured() ? page->getAnchorPoint() : Point(), corner = Point() - placeOf(i);
		page->setPosition(corner + Point{anchor.x * view.width, anchor.y * view.height});
	}
	current_ = std::clamp(current_, 0, std::max(0, count - 1));
	if (!isDragging() && !isAutoScrolling())
		setInnerContainerPosition(placeOf(current_));
}

Point PageView::placeOf(int index) const
{
	Size view = getContentSize();
	if (getDirection() == horizontal)
		return {-index * (view.width + getItemsMargin()), 0};
	// The first page is at the top: with a view 200 high, three pages and no margin, the container
	// stands at -400 for page 0 and at 0 for page 2.
	return {0, view.height - getInnerContainerSize().height + index * (view.height + getItemsMargin())};
}

void PageView::setCurrentPageIndex(int index)
{
	if (index < 0 || index >= getPageCount())
		return;
	stopScroll();
	current_ = index;
	setInnerContainerPosition(placeOf(index));
}

void PageView::scrollToPage(int index)
{
	scrollToPage(index, duration_);
}

void PageView::scrollToPage(int index, double seconds)
{
	if (index >= 0 && index < getPageCount())
		turnTo(index, seconds);
}

void PageView::turnTo(int index, double seconds)
{
	if (!std::exchange(scrolling_, true))
		tellPage(PageEvent::scrollingBegan);
	// Changed before the content moves, so that listeners called on the way already see the chosen
	// page.
	bool turned = std::exchange(current_, index) != index;
	if (seconds > 0 && alive()) {
		scrollTo(placeOf(index), seconds, true);
	} else if (alive()) {
		stopScroll();
		setInnerContainerPosition(placeOf(index));
	}
	if (turned)
		tellPage(PageEvent::turned);
	// Without a running scroll no autoScrollEnded will follow, so the end is told here.
	if (alive() && !isAutoScrolling() && std::exchange(scrolling_, false))
		tellPage(PageEvent::scrollingEnded);
}

// Which way, and how many pages: each needs a drag beyond the threshold, or the first one a flick.
void PageView::letGo(Point velocity)
{
	constexpr double flick = 400; // points a second
	bool across = getDirection() == horizontal;
	double way = across ? -dragged().x : dragged().y, page = across ? getContentSize().width : getContentSize().height,
		   speed = across ? -velocity.x : velocity.y;
	// With a threshold of 100, pages of 320 and an inertia of 3, a drag of 500 turns 1 + 400 /
	// 320, cut to 2 pages. A shorter drag turns one page if it is let go faster than the flick in
	// its own direction; otherwise turnTo() gets the current page and springs back.
	int turns = page <= 0 ? 0
				: std::abs(way) > threshold_
					? std::min(std::max(1, inertia_), 1 + static_cast<int>((std::abs(way) - threshold_) / page))
					: (way < 0 ? -speed : speed) > flick;
	turnTo(std::clamp(current_ + (way < 0 ? -turns : turns), 0, std::max(0, getPageCount() - 1)), 0.25);
}

bool PageView::wheel(Point amount)
{
	double turn = amount.y != 0 ? -amount.y : amount.x;
	int to = std::clamp(current_ + (turn > 0) - (turn < 0), 0, std::max(0, getPageCount() - 1));
	if (to == current_)
		return false;
	// Notches that come during a scroll are used up without turning further.
	if (!isAutoScrolling()) // a notch a page
		turnTo(to, duration_);
	return true;
}

void PageView::tellScroll(ScrollEvent event)
{
	ListView::tellScroll(event);
	if (!alive())
		return;
	if (event == ScrollEvent::dragBegan && !std::exchange(scrolling_, true))
		tellPage(PageEvent::scrollingBegan);
	else if (event == ScrollEvent::autoScrollEnded && !isDragging() && !isAutoScrolling() && std::exchange(scrolling_, false))
		tellPage(PageEvent::scrollingEnded);
}

void PageView::tellPage(PageEvent event)
{
	if (auto callback = pageCallback_) // it may replace itself
		callback(*this, event);
}

void PageView::onDispose()
{
	pageCallback_ = nullptr;
	ListView::onDispose();
}

void PageView::copyTo(Node &copy) const
{
	ListView::copyTo(copy);
	auto &view = static_cast<PageView &>(copy);
	view.inertia_ = inertia_;
	view.duration_ = duration_;
	view.threshold_ = threshold_;
}

} // namespace engine
