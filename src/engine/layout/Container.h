#pragma once

#include "engine/layout/Panel.h"

namespace engine {

// A panel that puts its visible children in a row, a column or a grid, one after the other with even
// gaps, and grows or shrinks with them.
//
// forceDoLayout() does it at once, inner containers first, so that the size is right in the next line of
// code; else it is done before the next drawing. Children with an alignment of their own (a background that
// fills the container) are left out. A row is as wide as its children need, and keeps the height that it is
// given unless they need more. With a column it is the other way round.
class Container : public Panel {
public:
	enum class Flow : uint8_t { none, row, column, grid };
	enum class Align : uint8_t { start, centre, end }; // the start is left or top

	explicit Container(Flow flow = Flow::row);
	const char *kind() const override { return "Container"; }

	void setFlow(Flow flow);
	Flow getFlow() const { return flow_; }
	void setSpacing(double x, double y); // also below 0
	void setSpacing(double both) { setSpacing(both, both); }
	Point getSpacing() const { return spacing_; }
	void setPadding(const Insets &padding);
	Insets getPadding() const { return padding_; }
	void setColumns(int columns);          // of a grid; 0: as many as fit into its width
	void setAlign(Align align);            // of lines that are shorter than the container
	void setAcross(Align across);          // of children that are smaller than their line
	void setReversed(bool reversed);       // from the right or the bottom
	void setFollowsChildren(bool follows); // off: it keeps the length that it is given
	void mirror();                         // swaps left and right

	void setContentSize(Size size) override;
	using Node::setContentSize;
	void forceDoLayout();
	void requestDoLayout(); // before the next drawing

protected:
	void onChildrenChanged() override { requestDoLayout(); }
	void onLayout() override;
	Ref<Node> makeClone() const override { return make<Container>(flow_); }
	void copyTo(Node &copy) const override;

private:
	struct Item {
		Ref<Node> node;
		Rect box; // as it stands
	};
	struct Line {
		size_t first, last;
		double length, thickness;
	};
	std::vector<Item> items() const;
	void arrange();

	Flow flow_;
	Align align_ = Align::start, across_ = Align::centre;
	bool reversed_ = false, follows_ = true, arranging_ = false, requested_ = false;
	int columns_ = 0;
	Point spacing_;
	Insets padding_;
	Size given_; // the size asked for
};

// Lays out the containers in a tree, whether or not the node itself is one.
void forceDoLayout(Node &node);

} // namespace engine
