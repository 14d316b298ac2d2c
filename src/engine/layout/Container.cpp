/*
 * Puts the visible children of a container into lines and sizes the container around them. The
 * setters store a value and ask the director for a layout, and requested_ keeps several changes
 * from queueing it more than once. onLayout() and forceDoLayout() both end in arrange(), which
 * measures the children, breaks them into lines, sets the size and then moves them. While it runs,
 * arranging_ keeps its own changes from asking for another layout. given_ holds the size set from
 * outside, apart from the size worked out here.
 */
#include "engine/layout/Container.h"

#include "engine/layout/Alignment.h"
#include "engine/node/Director.h"

namespace engine {

Container::Container(Flow flow) : flow_(flow) {}

// Every setting is followed at the latest before the next drawing.
void Container::setFlow(Flow flow)
{
	flow_ = flow, requestDoLayout();
}
void Container::setSpacing(double x, double y)
{
	spacing_ = {x, y}, requestDoLayout();
}
void Container::setPadding(const Insets &padding)
{
	padding_ = padding, requestDoLayout();
}
void Container::setColumns(int columns)
{
	columns_ = columns, requestDoLayout();
}
void Container::setAlign(Align align)
{
	align_ = align, requestDoLayout();
}
void Container::setAcross(Align across)
{
	across_ = across, requestDoLayout();
}
void Container::setReversed(bool reversed)
{
	reversed_ = reversed, requestDoLayout();
}
void Container::setFollowsChildren(bool follows)
{
	follows_ = follows, requestDoLayout();
}

// For a row or grid it is enough to flip reversed_: arrange() then measures from the right edge,
// so that the left padding and the alignment change sides too. A column's line runs downwards, so
// its sides are swapped by hand.
void Container::mirror()
{
	if (flow_ == Flow::column) {
		std::swap(padding_.left, padding_.right);
		across_ = across_ == Align::start ? Align::end : across_ == Align::end ? Align::start : across_;
	} else {
		reversed_ = !reversed_;
	}
	requestDoLayout();
}

void Container::setContentSize(Size size)
{
	// A size set while arrange() runs is a result and not a wish; storing it would make the
	// container forget what it was asked for.
	if (!arranging_)
		given_ = size;
	Panel::setContentSize(size);
	if (!arranging_)
		requestDoLayout();
}

void Container::requestDoLayout()
{
	// The exchange stands last so that requested_ is set only when the layout is really queued.
	// Set earlier, a request without a director would block the later ones.
	if (!arranging_ && alive() && hasDirector() && !std::exchange(requested_, true))
		director().layoutLater(Ref<Node>(this));
}

void Container::forceDoLayout()
{
	// Children go first because arrange() reads their boxes, which change when inner containers
	// resize. Hidden ones are passed over, as items() leaves them out too.
	auto children = getChildren();
	for (auto &child : children)
		if (child->isVisible())
			engine::forceDoLayout(*child);
	arrange();
}

void forceDoLayout(Node &node)
{
	if (auto container = dynamic_cast<Container *>(&node))
		return container->forceDoLayout();
	auto children = node.getChildren();
	for (auto &child : children)
		forceDoLayout(*child);
}

void Container::onLayout()
{
	// A forced layout may have cleared the flag since the request, and then there is nothing left
	// to do.
	if (requested_)
		arrange();
}

std::vector<Container::Item> Container::items() const
{
	std::vector<Item> all;
	for (auto &child : getChildren())
		if (child->isVisible() && !child->has<Aligned>())
			all.push_back({child, child->box()});
	return all;
}

void Container::arrange()
{
	if (arranging_ || flow_ == Flow::none)
		return;
	arranging_ = true;
	requested_ = false;
	auto all = items();
	bool down = flow_ == Flow::column; // the line goes down
	auto along = [&](const Item &item) { return down ? item.box.height : item.box.width; };
	auto thick = [&](const Item &item) { return down ? item.box.width : item.box.height; };
	double gap = down ? spacing_.y : spacing_.x, lineGap = down ? spacing_.x : spacing_.y;
	double padAlong = down ? padding_.top + padding_.bottom : padding_.left + padding_.right;
	double padAcross = down ? padding_.left + padding_.right : padding_.top + padding_.bottom;
	double givenAlong = down ? given_.height : given_.width, givenAcross = down ? given_.width : given_.height;

	std::vector<Line> lines;
	// Stays 0 for rows, columns and grids with a fixed number of columns, which never break by
	// width. A grid whose padding uses up its width does not break either.
	double room = flow_ == Flow::grid && columns_ == 0 ? givenAlong - padAlong : 0; // where a line is broken
	for (size_t i = 0; i < all.size(); i++) {
		// With 3 columns, items 0, 3 and 6 start lines. By width, with room 100, gap 10 and items
		// 30 wide, two make 70 and a third would make 110, so it starts a new line. The 1e-6 keeps
		// an exact fit from breaking through rounding.
		bool breaks = lines.empty() || (flow_ == Flow::grid &&
										(columns_ > 0 ? i % static_cast<size_t>(columns_) == 0
													  : room > 0 && lines.back().length + gap + along(all[i]) > room + 1e-6));
		if (breaks)
			lines.push_back({i, i + 1, along(all[i]), thick(all[i])});
		else
			lines.back() = {lines.back().first, i + 1, lines.back().length + gap + along(all[i]),
							std::max(lines.back().thickness, thick(all[i]))};
	}
	// Without lines, size() - 1 would wrap round to a huge number.
	double longest = 0, thickness = lines.empty() ? 0 : lineGap * static_cast<double>(lines.size() - 1);
	for (auto &line : lines) {
		longest = std::max(longest, line.length);
		thickness += line.thickness;
	}
	// a grid keeps its width and follows in height; rows and columns follow along their line
	bool grid = flow_ == Flow::grid;
	double wholeAlong = !follows_ ? givenAlong : grid && columns_ == 0 && givenAlong > 0 ? givenAlong : longest + padAlong;
	// A row given a height of 50 with a line of 60 and padding of 5 on both sides becomes 70, but
	// it never falls below 50. A grid that follows its children can also shrink.
	double wholeAcross = !grid ? std::max(givenAcross, thickness + padAcross) : follows_ ? thickness + padAcross : givenAcross;
	// Calls the Panel version directly, so that given_ stays as it was and the next layout starts
	// from it again.
	Panel::setContentSize(down ? Size{wholeAcross, wholeAlong} : Size{wholeAlong, wholeAcross});

	auto shift = [](Align align, double free) { return align == Align::start ? 0 : align == Align::end ? free : free / 2; };
	double across = down ? padding_.left : padding_.top;
	for (auto &line : lines) {
		// In a row or column the children align within the whole inner space, in a grid only
		// within their own line.
		double lineThickness = grid ? line.thickness : wholeAcross - padAcross;
		double at = (down ? padding_.top : padding_.left) + shift(align_, wholeAlong - padAlong - line.length);
		for (size_t i = line.first; i < line.last; i++) {
			auto &item = all[i];
			double inLine = across + shift(across_, lineThickness - thick(item));
			// Reversed in a width of 200, a child 50 wide at 10 starts at 140 and so ends 10 from
			// the right.
			double start = reversed_ ? wholeAlong - at - along(item) : at;
			// from the top left to the lower-left corner of the child's box
			Point corner =
				down ? Point{inLine, wholeAlong - start - item.box.height} : Point{start, wholeAcross - inLine - item.box.height};
			// Moves the node by the distance between its box and the wanted corner, which works
			// for any anchor: a box at -15 that belongs at 10 moves its node by 25.
			item.node->setPosition(item.node->getPosition() + corner - Point{item.box.x, item.box.y});
			at += along(item) + gap;
		}
		across += line.thickness + lineGap;
	}
	arranging_ = false;
}

void Container::copyTo(Node &copy) const
{
	auto &other = static_cast<Container &>(copy);
	other.flow_ = flow_;
	other.align_ = align_;
	other.across_ = across_;
	other.reversed_ = reversed_;
	other.follows_ = follows_;
	other.columns_ = columns_;
	other.spacing_ = spacing_;
	other.padding_ = padding_;
	Panel::copyTo(copy);
	// Comes after Panel::copyTo(), so that nothing done to the size there can replace the size
	// asked for.
	other.given_ = given_;
}

} // namespace engine
