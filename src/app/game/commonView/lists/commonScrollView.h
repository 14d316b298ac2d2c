#pragma once

#include "app/constdef/wholeDefine.h"
#include "app/game/commonView/lists/Cells.h"
#include "engine/widget/ScrollView.h"

namespace game {

// A list whose cells may differ in size and kind, in a scroll view of the layout. It grows down, up, right or
// left; only what can be seen, and a little around it, has cells.
//
//	auto list = child<ScrollView>("scrollMail")->as<commonScrollView>();
//	list->init(cellsOf<MailItem>(child("mailItem"), mails), {.paddingTop = 10});
//	list->refreshList(cellsOf<MailItem>(child("mailItem"), moreMails));  // with the same options
//
// What else a list can do stands beside it as a ListPart: wheels that turn to a chosen record (ListWheel),
// asking for more at the end (ListMore), records that are groups of rows (ListRows).
class ListPart;
class commonScrollView : public View {
public:
	using Direction = gScrollViewNodeDirection;
	struct Options {
		int nodeDirection = Direction::top;     // of growth: top goes down from there, left to the right
		std::optional<Size> fixedNodeSize = {}; // spares the measuring
		double paddingTop = 0, paddingBottom = 0, paddingLeft = 0, paddingRight = 0;
		bool isEarlierAbove = true;                 // of vertical lists: earlier cells cover later ones
		bool isAtTop = false;                       // of horizontal ones: cells hang from the upper edge
		bool isDisableSlide = false;                // can't be dragged
		double aniTime = 0;                         // seconds of going to a record; 0: a jump
		std::function<void()> traverseHandler = {}; // 0.3 seconds after it has been filled or has come to rest
		std::function<void()> scrollBeganCallback = {}, scrollmoveCallback = {}, scrollAutoEndCallback = {};
		std::function<void(int index)> selWheelNodeHandler = {}; // another record has been chosen
		double pauseAfterChoice = 0;                             // seconds without touches then
		bool isLoopScroll = false; // of records of a fixed size: after the last comes the first, without an end
		Ref<Node> parent = {};     // of the cells, when they don't stand in the content itself: one that moves along with it
	};

	explicit commonScrollView(Node &scrollView);
	~commonScrollView() override;

	void init(Cells cells, const Options &options);
	void refreshList(Cells cells, bool destroysCells = false); // an empty one keeps the content's size
	void recycleAll(bool destroysCells = false);
	void layOutAgain(); // after records or paddings have changed
	template <class T> T &add(std::unique_ptr<T> part)
	{
		T &added = *part;
		addPart(std::move(part));
		return added;
	}

	// --- settings that stay
	void setMinScrollOffset(double points) { minScrollOffset_ = points; }                // smaller moves change no cells
	void setVisbileShowScale(std::optional<double> before, std::optional<double> after); // what has cells, in views
	void setContentOffsetH(double points, bool refreshes = false);                       // room before the first record
	void setInnerSize(Size size);                                                        // the content's extent across the list
	void resizeContentSize(Size size);
	void setScrollTouchEnabled(bool enabled);
	void setScrollEventFun(ScrollView::EventCallback callback) { event_ = std::move(callback); }

	// --- until the next init(); paddings take effect at the next layout
	void setTraverseHandler(std::function<void()> handler) { options_.traverseHandler = std::move(handler); }
	void setPaddingTop(double points) { options_.paddingTop = points; }
	void setPaddingBottom(double points) { options_.paddingBottom = points; }
	void setPaddingLeft(double points) { options_.paddingLeft = points; }
	void setPaddingRight(double points) { options_.paddingRight = points; }

	// --- going to a record; indices count from 1
	// A point of it, from its lower or left edge, comes to the view's upper or right edge.
	void navigateToIndex(int index, double offset = 0, std::optional<double> time = {});
	void scrollToWheelIndex(int index, bool quiet = false, bool nextFrame = false,
							std::optional<double> time = {}); // to the middle, and chosen
	void scrollToWheelIndexStart(int index, bool quiet = false, double extraOffset = 0,
								 std::optional<double> time = {}); // to the top, and chosen
	int getNearestIndex() const;                                   // to the middle
	int getChosenIndex() const { return lastIndex_; }              // 0: none yet
	int getNeighbour(int index, int step) const; // what stands so many places further; the same one where the list ends

	// --- asking
	size_t size() const { return cells_.count; }
	Ref<Node> getCell(int index) const;                                   // nothing while it isn't shown
	const std::map<size_t, Ref<Node>> &linked() const { return linked_; } // all that have one, by their places from 0
	NodeList getChildrenByUse() const;                                    // visible ones, in the order of the records
	NodeList getAllNodes() const;                                         // also those that wait for a record
	struct Span {
		double low, high;
		double middle() const { return (low + high) / 2; }
	};
	Span span(size_t place) const; // in the content, from 0: the record of that number, unless the list loops
	Span shown() const;            // what the view shows of the content
	bool isHorizontal() const { return options_.nodeDirection == Direction::left || options_.nodeDirection == Direction::right; }
	const Options &options() const { return options_; }
	ScrollView &view() const { return static_cast<ScrollView &>(node); }
	void updateScrollCell(); // cells for what is shown

private:
	double along(Size size) const { return isHorizontal() ? size.width : size.height; }
	void addPart(std::unique_ptr<ListPart> part);
	void measure();
	Ref<Node> takeCell(size_t index);
	void place(Node &cell, size_t index) const;
	void giveBack(const Ref<Node> &cell, size_t index);
	void onScroll(ScrollEvent event);
	void traverseLater();
	void choose(int index, bool quiet);
	size_t recordAt(size_t place) const { return (place + turned_) % std::max<size_t>(1, cells_.count); }
	size_t placeOf(int index) const { return (size_t(index) - 1 + cells_.count - turned_) % cells_.count; }
	bool has(int index) const { return index >= 1 && size_t(index) <= ends_.size(); }
	bool isFromHigh() const { return options_.nodeDirection == Direction::top || options_.nodeDirection == Direction::right; }
	void turnLoop(bool isForced = false);
	int kindOf(size_t place) const { return cells_.kind ? cells_.kind(recordAt(place)) : 0; }

	Cells cells_;
	Options options_;
	std::vector<double> ends_; // how far from the beginning each record ends
	std::map<size_t, Ref<Node>> linked_;
	CellPool spare_;
	std::vector<std::unique_ptr<ListPart>> parts_;
	double seen_ = 0; // how long the view was when it was laid out
	Size scrollSize_; // across the list the content is as large
	double base_ = 0; // where the first record begins, from the end that the list grows from
	double contentOffsetH_ = 0, minScrollOffset_ = 10, showBefore_ = 0.5, showAfter_ = 1.5;
	size_t turned_ = 0;                // of a list that loops: the record at its first place
	std::optional<double> lastOffset_; // of the last update
	int lastIndex_ = 0;                // the one that has been chosen; 0: none
	bool isLayingOut_ = false;
	Scheduler::Handle traverse_ = 0;
	ScrollView::EventCallback event_;
};

// Something that a list does besides. It belongs to the list.
class ListPart {
public:
	explicit ListPart(commonScrollView &of) : list(of) {}
	virtual ~ListPart() = default;
	virtual double roomAtEnd() const { return 0; }  // beyond the last record
	virtual void onLayout() {}                      // records have got their places
	virtual void onCell(Node & /*cell*/, size_t) {} // is shown, at each update
	virtual void onGiveBack(Node & /*cell*/, size_t) {}
	virtual void onScroll(ScrollEvent) {}
	virtual void onRest() {}

protected:
	commonScrollView &list;
};

} // namespace game
