#pragma once

#include "engine/node/View.h"
#include "engine/widget/Widget.h"

#include <optional>

namespace game {

// A ring of cells that a sideways drag moves from slot to slot. A style tells how a cell looks in each slot; a cell that leaves
// the first slot comes back in the last with another item. For lists on a wheel, see ListWheel.
//
//	auto ring = child<Widget>("ring")->as<ActionLayer>();
//	ring->init("createCardMove", 7, 20, [] { return makeCard(); }, [](Node &card, int item) { fill(card, item); });
//	ring->setCellBounceRatio(1); // comes to rest on whole slots
class ActionLayer : public View {
public:
	using Callback = std::function<void()>;
	explicit ActionLayer(Node &widget);
	// createMoveScale, createEllipseMove, createRotate3DMove, createCardMove, createPetCardMove, createCardMove1. Some have a
	// number of slots of their own.
	bool init(const std::string &styleType, int showNum, int dataNum, std::function<Ref<Node>()> createCell,
			  std::function<void(Node &cell, int dataIndex)> updateCell);

	void bindDataToShow(int showStart); // the slot of the first item at the beginning
	void updateNode(double offset);     // in slots
	void updateNum(int num);
	void refreshData();
	double getOffset() const { return offset_; }
	int getShowNum() const { return int(slots_.size()); }
	const NodeList &getCells() const { return cellList_; }

	void scrollToNode(double offset, Callback callback = {}, bool fast = false); // not while it scrolls already
	void scrollToIndex(int dataIndex, int showIndex, Callback callback = {}, bool fast = false);
	void jumpToIndex(int dataIndex, int showIndex);
	bool isActionFinish() const { return !scroll_; }

	void setDataRound(bool on) { isDataRound_ = on; } // the items are a ring too
	void setCellBounceThreshold(double slots) { cellThrehold_ = slots; }
	void setCellBounceRatio(double value) { isSnapping_ = value != 0; }
	void setCellBounceCb(Callback callback) { snapped_ = std::move(callback); }
	void reverseMoveDirection() { moveDirection_ = -moveDirection_; }
	// after its own
	void addTouchEventListener(std::function<void(Widget &, TouchPhase)> listener) { listener_ = std::move(listener); }

private:
	struct Slot {
		Point at;
		double scale = 1, opacity = 255;
		int depth = 0;
		Vec3 turn = {};
		std::optional<Color> color = {}; // else the cells keep theirs
		double dip = 0;                  // a cell on its way from here is palest there, as a share of the way; 0: nowhere
		bool isPlaceOnly = false;        // all else is the cells' own
	};
	struct Scroll {
		double from, to, seconds, gone = 0;
		Callback callback;
	};
	static std::vector<Slot> style(const std::string &name, int count, Point centre);
	double indexOffset(int dataIndex, int showIndex) const;
	void place(size_t cell, size_t slot, double gone);
	void touched(Widget &widget, TouchPhase phase);
	void snap();
	void tick(double seconds);

	std::vector<Slot> slots_;
	NodeList cellList_;
	std::vector<double> scales_; // the cells' own
	std::vector<int> idx_;       // which item each shows
	std::function<void(Node &, int)> updateCell_;
	std::function<void(Widget &, TouchPhase)> listener_;
	std::optional<Scroll> scroll_;
	Callback snapped_;
	int dataNum_ = 0, showStart_ = 1, moveDirection_ = 1;
	double offset_ = 0, cellThrehold_ = 0, bounceBegin_ = 0, last_ = 0;
	bool isDataRound_ = false, isSnapping_ = false;
};

} // namespace game
