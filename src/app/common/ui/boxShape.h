#pragma once

#include "engine/node/View.h"
#include "engine/widget/ScrollView.h"

#include <optional>

namespace game {

// The shape of a box above a screen. Its paper is as high as its list needs, between a least height and the one that its
// layout gives it, and the hint how to close it stands right below the paper.
//
// While the box is open it only grows, so that nothing slips away from under a finger. The list itself keeps its size; what is
// empty of it lies unseen below the paper and takes no touches. Every touchPanel has it; one that shapes its paper by itself says
// node.as<BoxShape>()->keepHeight() in its constructor.
class BoxShape : public View {
public:
	using View::View;
	void open(); // it has been filled, and stands in the scene
	void keepHeight() { keepsHeight_ = true; }
	void restore(); // as its layout has it, before it is filled again

private:
	struct Part { // as the layout has it
		Ref<Node> node;
		double height, fromTop; // to its upper edge, from the parent's
		bool isList;
	};
	void follow();
	void letGo();
	void findList();
	void cut(double points);
	void placeHint();
	bool hasWayOut() const; // a cross, or a button that cancels

	std::vector<Part> parts_;              // the box first, the list last
	std::optional<double> cut_, leastCut_; // of the list that shows, and so far
	bool keepsHeight_ = false, isPaged_ = false, hintHidden_ = false, listOff_ = false;
	Scheduler::Handle timer_ = 0;
};

} // namespace game
