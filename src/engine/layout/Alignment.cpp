#include "engine/layout/Alignment.h"

#include "engine/node/Director.h"

namespace engine {

namespace {

// On the parent of aligned nodes: its change of size reaches them in the call.
class AlignsChildren : public View {
public:
	using View::View;
	void onResize() override
	{
		auto children = node.getChildren();
		for (auto &child : children)
			if (auto aligned = child->has<Aligned>())
				aligned->follow();
	}
	void onClone(Node &copy) const override { copy.as<AlignsChildren>(); }
};

double sizeOn(const Alignment::Axis &axis, double parent, double own, double scale)
{
	if (axis.to == Alignment::To::both)
		own = (parent - axis.low.points(parent) - axis.high.points(parent)) / scale;
	else if (axis.share)
		own = (*axis.share * parent + axis.more) / scale;
	return std::max(own, 0.0);
}

// Where the anchor comes to stand, when the node takes so many points and the anchor is at that share of them.
double placeOn(const Alignment::Axis &axis, double parent, double extent, double anchor, double now)
{
	switch (axis.to) {
	case Alignment::To::none: return now;
	case Alignment::To::low:
	case Alignment::To::both: return axis.low.points(parent) + extent * anchor;
	case Alignment::To::middle: return parent / 2 + axis.middle.points(parent) + extent * (anchor - 0.5);
	case Alignment::To::high: return parent - axis.high.points(parent) - extent * (1 - anchor);
	case Alignment::To::anchor: return axis.low.points(parent);
	}
	return now;
}

void alignTree(Node &node)
{
	if (auto aligned = node.has<Aligned>())
		aligned->align();
	auto children = node.getChildren();
	for (auto &child : children)
		alignTree(*child);
}

} // namespace

void Aligned::set(const Alignment &rule)
{
	rule_ = rule;
	align();
}

void Aligned::apply(bool sizeToo, bool placeToo)
{
	if (aligning_ || !rule_.isUsed())
		return;
	aligning_ = true;
	Size whole = director().screen().size;
	if (Node *parent = node.getParent()) {
		whole = parent->getContentSize();
		parent->as<AlignsChildren>();
	}
	auto shown = [](double scale) { return scale ? std::abs(scale) : 1; }; // who has shrunk to nothing will grow again
	double scaleX = shown(node.getScaleX()), scaleY = shown(node.getScaleY());
	Size size = node.getContentSize();
	Size wanted{sizeOn(rule_.x, whole.width, size.width, scaleX), sizeOn(rule_.y, whole.height, size.height, scaleY)};
	if (sizeToo && wanted != size) {
		if (rule_.isText && !rule_.y.share)
			wanted.height = 0;
		node.setContentSize(wanted);
		size = node.getContentSize();
	}
	if (!placeToo) {
		aligning_ = false;
		return;
	}
	Point anchor = node.isAnchorHonoured() ? node.getAnchorPoint() : Point();
	placed_ = {placeOn(rule_.x, whole.width, size.width * scaleX, anchor.x, node.getPositionX()),
			   placeOn(rule_.y, whole.height, size.height * scaleY, anchor.y, node.getPositionY())};
	node.setPosition(placed_);
	aligning_ = false;
}

void Aligned::onClone(Node &copy) const
{
	auto aligned = copy.as<Aligned>();
	aligned->rule_ = rule_;
	aligned->placed_ = placed_;
}

void WidgetManager::align()
{
	if (getParent())
		alignTree(*getParent());
}

} // namespace engine
