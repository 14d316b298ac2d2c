#pragma once

#include "engine/node/View.h"

namespace engine {

// How a node keeps its place in its parent when sizes change: each axis by itself, by the edges or the
// middle of both, with a margin in points or as a fraction of the parent.
struct Alignment {
	struct Margin {
		double value = 0;
		bool isFraction = false;
		double points(double whole) const { return isFraction ? value * whole : value; }
	};
	enum class To : uint8_t {
		none,   // stays where it is
		low,    // left or bottom edges
		middle, // both middles; the margin moves it right or up
		high,   // right or top edges
		both,   // stretched between the margins
		anchor, // the anchor stands at the low margin, as a fraction of the parent
	};
	struct Axis {
		To to = To::none;
		Margin low, middle, high;
		std::optional<double> share; // of the parent's size that it takes, plus "more" points; none: keeps its own
		double more = 0;
		bool isUsed() const { return to != To::none || share; }
	} x, y;
	bool isText = false; // finds its second side by itself when one is set
	bool isUsed() const { return x.isUsed() || y.isUsed(); }
};

// Keeps a node aligned: node.as<Aligned>()->set(rule). It is placed at once, and again when its parent or
// the node itself changes its size; once somebody has put it elsewhere, only align() places it. Copies of
// the node are aligned as well. Remove the view and the node is left alone.
class Aligned : public View {
public:
	explicit Aligned(Node &on) : View(on) {}
	void set(const Alignment &rule);
	const Alignment &rule() const { return rule_; }
	void align() { apply(true, true); }
	void follow() { apply(true, isInPlace()); } // the parent has changed its size

protected:
	void onEnter() override { follow(); }
	void onResize() override { apply(false, isInPlace()); }
	void onClone(Node &copy) const override;

private:
	// who has slid there may be a hair beside it
	bool isInPlace() const { return (node.getPosition() - placed_).length() < 0.01; }
	void apply(bool size, bool place);

	Alignment rule_;
	Point placed_;
	bool aligning_ = false;
};

// The child "_widgetManager" of every layout: places all aligned nodes of the layout again.
class WidgetManager : public Node {
public:
	const char *kind() const override { return "WidgetManager"; }
	void align();
	void add(Node &node, const Alignment &rule) { node.as<Aligned>()->set(rule); }

protected:
	Ref<Node> makeClone() const override { return make<WidgetManager>(); }
};

} // namespace engine
