#pragma once

#include "app/game/commonView/lists/Cells.h"
#include "engine/widget/PageView.h"

namespace game {

// A row of dots, one a page, and a light on the one that is shown. Its layout has an "image_bg" and an "image_light".
class commonScrollIndicatorNumber : public View {
public:
	struct Dots {
		int count = 0, begin = 1;
		std::optional<double> intervalWidth = {}; // between the dots' middles: 22, and in several rows as wide as a dot
		int rowCountMax = 0;                      // more go into further rows; 0: all in one
		std::optional<double> intervalH = {};
	};
	explicit commonScrollIndicatorNumber(Node &layout);
	void initData(const Dots &dots);
	void setImage(const std::string &dotFrame, const std::string &lightFrame = {}); // "": as it is
	void setCurLight(int page);
	void scrollOnePage(bool isToLeft) { setCurLight(curIndex_ + (isToLeft ? 1 : -1)); } // a swipe to the left shows the next one

private:
	Ref<Node> dot_ = child("image_bg"), light_ = child("image_light");
	NodeList dots_;   // the first is the layout's
	double rowY_ = 0; // of a single row
	int curIndex_ = 1;
};

// Pages that are turned with a swipe; only the one that is seen and its neighbours are filled. Pages count from 1, and what
// they are copies of stands beside the page view, not in it.
//
//	pages_ = child<PageView>("pageView")->as<commonPageView>();
//	pages_->initData(cellsOf<FormationPage>(child("page"), formations),
//					 {.numberView = child("nodeDots"), .selectPageHandler = [this](int page) { choose(page); }});
class commonPageView : public View {
public:
	struct Options {
		Ref<Node> numberView = {};                            // a commonScrollIndicatorNumber's
		int selectPageIndex = 1, nearPageNum = 1;             // a large nearPageNum keeps all pages filled
		bool isInitNeedScroll = false;                        // it scrolls to the first one shown, instead of beginning there
		bool nodeFreedAll = false;                            // what isn't seen any more is destroyed, not kept for other pages
		Point itemOffset = {};                                // of what stands on the pages, from their middle
		std::function<void(int page)> selectPageHandler = {}; // also for the first one
		std::function<void(bool isScrolling)> scrollingEventHandle = {};
	};
	explicit commonPageView(Node &pageView);

	void initData(Cells cells, Options options);
	// What is filled, from the same records; selectPageHandler hears of the shown page once more.
	void refreshItems();
	void refreshItem(int page);
	void setStopScrollViewTouch(bool stops); // no swipes until it is set to false
	int getSelectPageIndex() const { return selected_; }
	Ref<Node> getPageItemWithIndex(int page) const; // nothing for one that isn't filled
	void scrollToTargetPage(int page);              // both choose it at once, and once more if it is shown already
	void jumpToTargePage(int page);

private:
	PageView &view() const { return static_cast<PageView &>(node); }
	void select(int page);
	void tellSelected();
	void fillNear();
	void release(const Ref<Node> &item);
	void checkTouch();

	Cells cells_;
	Options options_;
	std::map<int, Ref<Node>> pageItems_;
	CellPool spare_;
	int selected_ = 0;
	bool isScrolling_ = false, isStopped_ = false;
};

} // namespace game
