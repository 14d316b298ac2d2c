#pragma once

#include "app/game/commonView/lists/Cells.h"
#include "engine/base/Enum.h"
#include "engine/widget/ScrollView.h"

namespace game {

// A list or grid of equal cells in a vertical scroll view of the layout. Only what can be seen, and a little
// around it, has cells, which are used again for other records as the list moves. Most lists use this class;
// where cells differ in size, take commonScrollView.
//
//	auto list = child<ScrollView>("scrollRank")->as<commonAutoScrollList>();
//	list->updateScrollView(cellsOf<RankItem>(child("rankItem"), ranks), {.columns = 2});
//
// Indices count from 1. The scroll view's own operations stay usable, except its scroll listener.
class commonAutoScrollList : public View {
public:
	ENUM(actDirDef, left = 1, right);
	ENUM(zOrderTypeDef, BottomToTop = 1, topToBottom);    // BottomToTop: earlier cells cover later ones
	ENUM(AppearAniType, FadeAppear = 1, ForceFadeAppear); // at the first fill; at every one

	struct Options {
		int columns = 1;
		std::optional<Size> cellSize = {}; // the room for each cell; unset: the cell's own size
		double paddingTop = 0, paddingBottom = 0;
		bool isCenter = false; // a last row that isn't full stands in the middle
		int zOrderType = zOrderTypeDef::BottomToTop;
		int slideIn = 0;    // the first cells come from that side (actDirDef)
		int appearType = 0; // AppearAniType: cells rise and fade in
		double moveTime = 0.15, moveDelayTime = 0.005, appearDelayTime = 0.001, appearShiftScale = 1.5, appearStartOpacity = 0;
		int appearStartIndex = 1;
		std::function<void()> finishCallback = {};
		std::function<std::optional<Point>(int index)> pos = {}; // for records with a place of their own: where the cell stands
	};

	explicit commonAutoScrollList(Node &scrollView);

	// --- content
	void updateScrollView(Cells cells, const Options &options); // keeps the scroll position
	void updateScrollView(Cells cells);
	void refreshScroll(int actType = 0); // after the content was moved by an action
	void renderAgain();                  // fills the shown cells again, from the same records
	void recyclingAll();
	void resetScroll();                                    // removes all cells
	void pauseRefresh(bool pauses) { isPaused_ = pauses; } // true: scrolling doesn't place cells, as something else moves them
	size_t size() const { return cells_.count; }

	// --- settings
	void setIsRight(bool mirrored) { isRight_ = mirrored; } // rows begin at the right, as in Arabic
	void setHorigontalMargin(double margin) { margin_ = margin; }
	void setChildOffset(Point offset) { childOffset_ = offset; }
	void setVisbileShowScale(std::optional<double> bottom, std::optional<double> top); // range with cells, in view heights
	void openSlider(const Ref<Node> &bar, Color color = {100, 150, 250}, double offsetX = 0, double opacity = 255);
	void setScrollMoveFun(std::function<void()> callback) { move_ = std::move(callback); }
	void setScrollBottomFun(std::function<void()> callback) { bottom_ = std::move(callback); } // pulled beyond the end
	void setScrollEventFun(ScrollView::EventCallback callback) { event_ = std::move(callback); }

	// --- cells that are shown
	Ref<Node> getChildByIndex(int index) const;
	template <class Cell> Cell *getChildByIndex(int index) const
	{
		Ref<Node> cell = getChildByIndex(index);
		return cell ? cell->has<Cell>() : nullptr;
	}
	NodeList getChildrenByUse() const; // in the order of the records
	Ref<Node> getChildByUseMatch(const std::function<bool(Node &cell)> &match) const;
	int getTopIndex() const; // the first whose cell stands wholly in the view or below; 0: none

	// --- bringing a record into view: on the next frame, after a delay, or at once (functions with _)
	void jumpIndexToTop(int index = 1) { delayJumpIndexToTop(index); }
	void jumpIndexToBottom(int index = 1) { delayJumpIndexToBottom(index); }
	void jumpIndexToContent(int index = 1, Point offset = {}); // to the middle
	void delayJumpIndexToTop(int index = 1, double delay = 0);
	void delayJumpIndexToBottom(int index = 1, double delay = 0);
	void scrollIndexToTop(int index, double time, bool attenuated = true, double delay = 0);
	void scrollIndexToContent(int index, double time, bool attenuated = true);
	void _jumpIndexToTop(int index = 1);
	void _jumpIndexToBottom(int index = 1);
	void _jumpIndexToContent(int index = 1, Point offset = {});
	void _scrollIndexToTop(int index, double time, bool attenuated = true);
	void _scrollIndexToContent(int index, double time, bool attenuated = true);
	double getScrollIndexToBottomPercentY(int index = 1) const;

	void runAppearAction();
	void finishAppearAction(); // shows all cells at once

private:
	struct Bar {
		Ref<Node> node;
		Size size;
		double offsetX, opacity, low, high; // the track
	};
	ScrollView &view() const { return static_cast<ScrollView &>(node); }
	double innerHeight() const { return view().getInnerContainerSize().height; }
	Point slot(size_t index) const;
	std::pair<size_t, size_t> window() const;
	bool isNear(size_t index) const;
	void place(Node &cell, size_t index, int actType);
	Ref<Node> takeCell(size_t index);
	void onScroll(ScrollEvent event);
	void moveBar();
	void showCells(int start);
	double percentOf(double contentY) const;
	double rowAtTop(int index) const; // the content's y when that record's row is at the top
	double rowInMiddle(int index) const;

	Cells cells_;
	Options options_;
	Size cellSize_;
	std::map<size_t, Ref<Node>> linked_;
	CellPool spare_;
	std::optional<Bar> bar_;
	Point childOffset_;
	double margin_ = 0, showBottom_ = 0.5, showTop_ = 1.5;
	Scheduler::Handle appearing_ = 0;
	bool isRight_ = false, isPlayListAni_ = false, isListAniRunning_ = false, isPaused_ = false;
	std::function<void()> move_, bottom_;
	ScrollView::EventCallback event_;
};

} // namespace game
