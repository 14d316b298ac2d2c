#pragma once

#include "app/game/commonView/lists/commonScrollView.h"

namespace game {

// What a cell may do for a wheel, each as it likes: get smaller, fade, move aside.
class WheelCell {
public:
	virtual ~WheelCell() = default;
	virtual void setContentScale(double) {}
	virtual void setContentOpacity(double) {}
	virtual void setContentOffset(std::optional<double> /*x*/, std::optional<double> /*y*/) {}
};

// Makes a list a selector: the record in the middle is the chosen one, and those around it shrink and fade.
//
//	list->add(std::make_unique<ListWheel>(*list, ListWheel::Options{}));      // then init()
//
// A wheel turns to the nearest record when it is let go, to a neighbour that is tapped, and by one with each notch of the
// mouse's wheel. Without isWheel it only looks like one. The choice is told by the list's selWheelNodeHandler; give the list
// paddings that let its ends reach the middle, or let it loop (isLoopScroll).
class ListWheel : public ListPart {
public:
	struct Options {
		bool isWheel = true;
		double minScale = 0.9;                                       // half a view or more from the middle
		std::function<void(Node &cell)> updateWheelNodeHandler = {}; // instead of the usual look
		bool isMoveSwitch = false;                                   // a short swipe goes on to the next record
		double minMoveSwitch = 30;
		std::function<void()> scrollClickEndCallback = {}; // a tap
	};
	ListWheel(commonScrollView &of, Options options);

	void onCell(Node &cell, size_t index) override;
	void onScroll(ScrollEvent event) override;

private:
	double travel() const;
	void autoSelWheel();
	void onTap(bool hasCaught);
	bool onMouseWheel(Point cursor, Point amount);
	void turnTo(int index, bool nextFrame = false);
	bool growsUp() const; // from the lower or left end

	Options options_;
	bool isCaught_ = false; // by the present touch, while it turned
	bool hasMoved_ = false; // the present touch, further than a tap does
	double notches_ = 0;    // that haven't made a step yet: fine wheels tell parts of one
};

} // namespace game
