/*
 * Turns a node from left to right in three separate steps: where it stands, how a container, bar
 * or slider runs, and the side at which its text begins. The last two go by the node's class and
 * leave other classes as they are. Vertical values are not touched.
 */
#include "engine/layout/Mirror.h"

#include "engine/layout/Container.h"
#include "engine/text/Label.h"
#include "engine/widget/ProgressBar.h"
#include "engine/widget/Slider.h"
#include "engine/widget/TextField.h"

namespace engine {

void mirror(Placing &placing, Node &node, double parentWidth)
{
	auto &axis = placing.alignX;
	using To = Alignment::To;
	bool isFixed = axis.to == To::none || axis.to == To::anchor; // by the anchor, not by an edge
	// The anchor has to turn with the place: in a parent 400 wide, a left edge (anchor 0) at 100
	// becomes a right edge (anchor 1) at 300.
	if (isFixed)
		node.setAnchorPoint({1 - node.getAnchorPoint().x, node.getAnchorPoint().y});
	if (axis.to == To::none) {
		placing.x = parentWidth - placing.x.value_or(0);
	} else if (axis.to == To::anchor) {
		axis.low.value = 1 - axis.low.value;
	} else if (axis.to == To::middle) {
		axis.middle.value = -axis.middle.value;
	} else {
		axis.to = axis.to == To::low ? To::high : axis.to == To::high ? To::low : axis.to;
		// The margins change sides too, so 10 from the left becomes 10 from the right.
		std::swap(axis.low, axis.high);
	}
}

void mirrorInside(Node &node)
{
	if (auto container = dynamic_cast<Container *>(&node)) {
		container->mirror();
	} else if (auto bar = dynamic_cast<ProgressBar *>(&node)) {
		auto from = bar->getDirection();
		bar->setDirection(from == ProgressBar::fromLeft    ? ProgressBar::fromRight
						  : from == ProgressBar::fromRight ? ProgressBar::fromLeft
														   : from);
	} else if (auto slider = dynamic_cast<Slider *>(&node)) {
		slider->setScaleX(-slider->getScaleX()); // grows from the right as well
	}
}

void mirrorText(Node &node)
{
	if (auto label = dynamic_cast<Label *>(&node)) {
		HAlign align = label->getDefinition().hAlign;
		label->setHAlign(align == HAlign::left ? HAlign::right : align == HAlign::right ? HAlign::left : align);
	} else if (auto field = dynamic_cast<TextField *>(&node)) {
		field->setHAlign(-field->getHAlign());
	}
}

} // namespace engine
