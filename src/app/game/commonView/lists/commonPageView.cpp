/*
 * Shows pages that turn with a swipe, and rows of dots with a light on the current one. A turn of
 * the view, or a call to go to a page, ends in select(), which stores the page, fills it and its
 * neighbours, moves the light and then tells the handler. Items of pages that fall out of reach
 * can go to a pool that serves newly reached ones. initData() has to come first, as it brings the
 * cells, the options and the empty pages.
 */
#include "app/game/commonView/lists/commonPageView.h"

#include "engine/draw/Sprite.h"

namespace game {

// --- dots

commonScrollIndicatorNumber::commonScrollIndicatorNumber(Node &layout) : View(layout), dots_{dot_}, rowY_(dot_->getPositionY())
{
	light_->setLocalZOrder(1);
}

void commonScrollIndicatorNumber::initData(const Dots &dots)
{
	// At least one dot stays, as the first belongs to the layout and is what the others are cloned
	// from.
	size_t count = size_t(std::max(1, dots.count));
	while (dots_.size() > count) {
		dots_.back()->removeFromParent();
		dots_.pop_back();
	}
	while (dots_.size() < count) {
		dots_.push_back(dot_->clone());
		node.addChild(dots_.back());
	}
	// Rounded up: 7 dots with 3 a row make (7 + 2) / 3 = 3 rows, the last with a single dot.
	size_t perRow = dots.rowCountMax > 0 ? size_t(dots.rowCountMax) : count, rows = (count + perRow - 1) / perRow;
	double apart = dots.intervalWidth.value_or(dots.rowCountMax > 0 ? dot_->getContentSize().width : 22),
		   down = dots.intervalH.value_or(apart);
	for (size_t i = 0; i < count; i++) {
		size_t row = i / perRow, inRow = std::min(perRow, count - row * perRow);
		// Each row is centred on 0 by itself: 3 dots 22 apart stand at -22, 0 and 22, a lone one
		// at 0. Several rows are stacked downwards, with the last at height 0.
		double x = (double(i % perRow) - double(inRow - 1) / 2) * apart;
		dots_[i]->setPosition(x, rows > 1 ? double(rows - 1 - row) * down : rowY_);
	}
	setCurLight(dots.begin);
}

void commonScrollIndicatorNumber::setImage(const std::string &dotFrame, const std::string &lightFrame)
{
	for (const Ref<Node> &dot : dots_)
		if (!dotFrame.empty())
			dot->as<Sprite>()->setSpriteFrame(dotFrame, false);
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
		if (event == PageEvent::turned) {
			if (int page = view().getCurrentPageIndex() + 1; page != selected_)
				select(page);
			return;
		}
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
	// Kept apart from isScrolling_, so that a page coming to rest doesn't lift the stop.
	isStopped_ = stops;
	checkTouch();
}

void commonPageView::initData(Cells cells, Options options)
{
	// Items go back before the pages they stand on are removed, and release() still follows the
	// former options here.
	for (auto &[page, item] : std::exchange(pageItems_, {}))
		if (cells.type == cells_.type)
			release(item);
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
	// 0 means that no page is chosen; it stays so for an empty list, whose handler isn't called.
	selected_ = 0;
	if (options_.numberView)
		options_.numberView->as<commonScrollIndicatorNumber>()->initData({.count = count, .begin = options_.selectPageIndex});
	if (count > 0)
		options_.isInitNeedScroll ? scrollToTargetPage(options_.selectPageIndex) : jumpToTargePage(options_.selectPageIndex);
}

void commonPageView::select(int page)
{
	if (page < 1 || page > int(cells_.count))
		return;
	selected_ = page;
	fillNear();
	if (options_.numberView)
		options_.numberView->as<commonScrollIndicatorNumber>()->setCurLight(page);
	tellSelected();
}

void commonPageView::tellSelected()
{
	if (auto told = options_.selectPageHandler)
		told(selected_);
}

void commonPageView::release(const Ref<Node> &item)
{
	options_.nodeFreedAll ? item->removeFromParent() : spare_.give(item);
}

void commonPageView::fillNear()
{
	int first = std::max(1, selected_ - options_.nearPageNum),
		last = std::min(int(cells_.count), selected_ + options_.nearPageNum);
	// Released first, so that their items can be reused below: with nearPageNum 1, going from page
	// 5 to 6 frees the item of page 4 for page 7.
	std::erase_if(pageItems_, [&](auto &item) {
		if (item.first >= first && item.first <= last)
			return false;
		release(item.second);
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
		// Centres the cell whatever its anchor: 400 wide on a page of 600 it begins at 100, and an
		// anchor of 0.5 puts its position at 100 + 200 = 300.
		Size size = place.getContentSize(), own = cells_.size;
		item->setPosition(options_.itemOffset + Point{(size.width - own.width) / 2 + own.width * cells_.anchor.x,
													  (size.height - own.height) / 2 + own.height * cells_.anchor.y});
		cells_.fill(*item, size_t(page) - 1);
	}
}

void commonPageView::refreshItems()
{
	// Walks a copy, so that a fill that changes pageItems_ doesn't break the loop.
	for (auto &[page, item] : std::map(pageItems_))
		cells_.fill(*item, size_t(page) - 1);
	if (selected_)
		tellSelected();
}

void commonPageView::refreshItem(int page)
{
	if (Ref<Node> item = getPageItemWithIndex(page))
		cells_.fill(*item, size_t(page) - 1);
	if (selected_ && page == selected_)
		tellSelected();
}

Ref<Node> commonPageView::getPageItemWithIndex(int page) const
{
	auto item = pageItems_.find(page);
	return item == pageItems_.end() ? nullptr : item->second;
}

void commonPageView::scrollToTargetPage(int page)
{
	if (cells_.count == 0)
		return;
	page = std::clamp(page, 1, int(cells_.count));
	selected_ = page; // so that the view's own word of it isn't a second choice
	view().scrollToPage(page - 1);
	checkTouch();
	select(page);
}

void commonPageView::jumpToTargePage(int page)
{
	// The upper bound is at least 1, as clamp needs it not below the lower one; select() then
	// ignores page 1 of an empty list.
	page = std::clamp(page, 1, std::max(1, int(cells_.count)));
	view().setCurrentPageIndex(page - 1);
	select(page);
}

} // namespace game
