/*
 * Shows records as pages to turn, with rows of dots for the page reached. Turning by hand,
 * scrolling and jumping lead to onPageSelected, which moves the light, tells the listener and has
 * fillNear give cells to the pages near the selected one; cells of pages left behind go to spare_
 * and are used again. Pages count from 1 here, but from 0 in the engine's view and for the
 * functions of cells_.
 */
#include "app/game/commonView/commonPageView.h"

#include "engine/draw/Sprite.h"

namespace game {

// --- dots

commonScrollIndicatorNumber::commonScrollIndicatorNumber(Node &layout) : View(layout), dots_{dot_}
{
	// Dots cloned later are added after the light and would cover it at the same order.
	light_->setLocalZOrder(1);
}

void commonScrollIndicatorNumber::initData(const Dots &dots)
{
	// The first dot is the pattern for clone and also dots_[0], so at least one stays.
	size_t count = size_t(std::max(1, dots.count));
	while (dots_.size() > count) {
		dots_.back()->removeFromParent();
		dots_.pop_back();
	}
	while (dots_.size() < count) {
		dots_.push_back(dot_->clone());
		node.addChild(dots_.back());
	}
	size_t perRow = dots.rowCountMax > 0 ? size_t(dots.rowCountMax) : count, rows = (count + perRow - 1) / perRow;
	double down = dots.intervalH.value_or(dots.intervalWidth), low = dot_->getPositionY();
	for (size_t i = 0; i < count; i++) {
		// Each row is centred by itself. Seven dots, five to a row, 20 apart: the upper row runs
		// from -40 to 40, the lower has its two at -10 and 10.
		size_t row = i / perRow, inRow = std::min(perRow, count - row * perRow);
		double x = (double(i % perRow) - double(inRow - 1) / 2) * dots.intervalWidth;
		dots_[i]->setPosition(x, rows > 1 ? double(rows - 1 - row) * down : low);
	}
	setCurLight(dots.begin);
}

void commonScrollIndicatorNumber::setImage(const std::string &dotFrame, const std::string &lightFrame)
{
	if (!dotFrame.empty())
		child<Sprite>("image_bg")->setSpriteFrame(dotFrame, false);
	if (!lightFrame.empty())
		child<Sprite>("image_light")->setSpriteFrame(lightFrame, false);
}

void commonScrollIndicatorNumber::setCurLight(int page)
{
	curIndex_ = std::clamp(page, 1, int(dots_.size()));
	light_->setPosition(dots_[size_t(curIndex_) - 1]->getPosition());
}

// --- pages

commonPageView::commonPageView(Node &pageView) : View(pageView)
{
	view().addPageEventListener([this](PageView &, PageEvent event) {
		if (event == PageEvent::turned)
			return onPageSelected(view().getCurrentPageIndex() + 1);
		isScrolling_ = event == PageEvent::scrollingBegan;
		if (!isScrolling_)
			checkTouch();
		if (auto heard = options_.scrollingEventHandle)
			heard(isScrolling_);
	});
	view().addTouchEventListener([this](Widget &, TouchPhase phase) {
		if (phase == TouchPhase::ended || phase == TouchPhase::cancelled)
			checkTouch();
	});
}

// A page that is still on its way can't be grabbed again.
void commonPageView::checkTouch()
{
	view().setTouchEnabled(!isScrolling_ && !isStopped_);
}

void commonPageView::setStopScrollViewTouch(bool stops)
{
	isStopped_ = stops;
	checkTouch();
}

void commonPageView::initData(Cells cells, Options options)
{
	// Has to come before cells_ is replaced: the old and new type decide whether cells can be
	// filled again or must go.
	for (auto &[page, item] : std::exchange(pageItems_, {}))
		if (cells.type == cells_.type)
			spare_.give(item);
		else
			item->removeFromParent();
	if (cells.type != cells_.type)
		spare_.destroy();
	cells_ = std::move(cells);
	options_ = std::move(options);
	int count = int(cells_.count);
	while (view().getPageCount() > count)
		view().removePageAtIndex(view().getPageCount() - 1);
	while (view().getPageCount() < count) {
		Ref<Widget> page = make<Widget>();
		page->setContentSize(view().getContentSize());
		view().addPage(page);
	}
	// Otherwise onPageSelected would take the same page for old news and leave it unfilled.
	selected_ = 0;
	if (options_.numberView)
		options_.numberView->as<commonScrollIndicatorNumber>()->initData({.count = count, .begin = options_.selectPageIndex});
	if (count > 0)
		options_.isInitNeedScroll ? scrollToTargetPage(options_.selectPageIndex) : jumpToTargePage(options_.selectPageIndex);
}

void commonPageView::onPageSelected(int page)
{
	// scrollToTargetPage names the page at once and the view may name it again once turned; the
	// second is dropped.
	if (page == selected_ || page < 1 || page > int(cells_.count))
		return;
	selected_ = page;
	fillNear();
	if (options_.numberView)
		options_.numberView->as<commonScrollIndicatorNumber>()->setCurLight(page);
	if (auto told = options_.selectPageHandler)
		told(page);
}

void commonPageView::fillNear()
{
	int first = std::max(1, selected_ - options_.nearPageNum),
		last = std::min(int(cells_.count), selected_ + options_.nearPageNum);
	std::erase_if(pageItems_, [&](auto &item) {
		if (item.first >= first && item.first <= last)
			return false;
		// Given back before the loop takes: from page 3 to 4 with one neighbour, the cell of page
		// 2 moves to page 5.
		spare_.give(item.second);
		return true;
	});
	for (int page = first; page <= last; page++) {
		Ref<Node> &item = pageItems_[page];
		if (item)
			continue;
		Node &place = *view().getPage(page - 1);
		item = spare_.take();
		if (item)
			item->moveTo(place);
		else
			place.addChild(item = cells_.make(size_t(page) - 1));
		item->setVisible(true);
		Size size = place.getContentSize(), own = cells_.size;
		// Centres the cell whatever its anchor: 400 wide on a page of 600 with anchor 0.5 gives
		// 100 + 200 = 300.
		item->setPosition(options_.itemOffset + Point{(size.width - own.width) / 2 + own.width * cells_.anchor.x,
													  (size.height - own.height) / 2 + own.height * cells_.anchor.y});
		cells_.fill(*item, size_t(page) - 1);
	}
}

void commonPageView::refreshItems()
{
	// A copy, as fill may turn the page and so change pageItems_.
	for (auto &[page, item] : std::map(pageItems_))
		cells_.fill(*item, size_t(page) - 1);
}

void commonPageView::refreshItem(int page)
{
	if (Ref<Node> item = getPageItemWithIndex(page))
		cells_.fill(*item, size_t(page) - 1);
}

Ref<Node> commonPageView::getPageItemWithIndex(int page) const
{
	auto item = pageItems_.find(page);
	return item == pageItems_.end() ? nullptr : item->second;
}

void commonPageView::scrollToTargetPage(int page)
{
	page = std::clamp(page, 1, std::max(1, int(cells_.count)));
	view().scrollToPage(page - 1);
	onPageSelected(page);
}

void commonPageView::jumpToTargePage(int page)
{
	page = std::clamp(page, 1, std::max(1, int(cells_.count)));
	view().setCurrentPageIndex(page - 1);
	onPageSelected(page);
}

} // namespace game
