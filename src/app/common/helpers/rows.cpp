/*
 * Places nodes in rows, columns and grids. Rows and columns share one piece of arithmetic, Axis,
 * which reaches x or y through member pointers. The row functions differ in where they begin: at a
 * given edge, at the first node's present one, around a centre or within a limit; Axis::align()
 * then sets node after node and returns the length it passed. Centring and the grid work on a
 * node's children instead, around its origin. The last functions adapt nodes to the screen's
 * height by marks in their names.
 */
#include "app/common/helpers/rows.h"

#include "app/common/helpers/direction.h"
#include "app/common/util/tables.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "engine/widget/ImageView.h"

namespace game {

namespace {

// What differs between rows and columns.
struct Axis {
	double Point::*at;
	double Size::*length;
	double (Node::*getScale)() const;

	double size(const Node &node) const { return node.getContentSize().*length * (node.*getScale)(); }
	double edge(const Node &node, bool high) const
	{
		// The high edge is the right or upper one. A node at 100, 40 long and anchored at 0.5, has
		// its edges at 80 and 120; put() is the reverse of this.
		return node.getPosition().*at + (double(high) - node.getAnchorPoint().*at) * size(node);
	}
	void put(Node &node, double edge, bool high) const
	{
		Point position = node.getPosition();
		position.*at = edge - (double(high) - node.getAnchorPoint().*at) * size(node);
		node.setPosition(position);
	}
	double total(const NodeList &nodes, const Gaps &gaps) const
	{
		double sum = 0;
		// The gap after the last node is asked for as well, here and in align(), so both come to
		// the same length.
		for (size_t i = 0; i < nodes.size(); i++)
			sum += size(*nodes[i]) + gaps.after(i);
		return sum;
	}
	double align(double begin, const NodeList &nodes, bool fromHigh, const Gaps &gaps) const
	{
		double passed = 0;
		for (size_t i = 0; i < nodes.size(); i++) {
			// From the high side, the high edges are set and the row runs downwards in value: from
			// 300, with lengths 50 and 30 and a gap of 10, they stand at 300 and 240.
			put(*nodes[i], begin + (fromHigh ? -passed : passed), fromHigh);
			passed += size(*nodes[i]) + gaps.after(i);
		}
		return passed;
	}
};
constexpr Axis across{&Point::x, &Size::width, &Node::getScaleX}, along{&Point::y, &Size::height, &Node::getScaleY};

} // namespace

double ZadaDAlignNodeArrayOnBeginX(double beginX, const NodeList &nodes, bool isRA, const Gaps &gaps)
{
	return across.align(beginX, nodes, isRA, gaps);
}

double ZadaDAlignNodeArray(const NodeList &nodes, bool isRA, const Gaps &gaps)
{
	// The first node keeps its place and the others follow it; without one there is no place to
	// begin.
	return nodes.empty() ? 0 : across.align(across.edge(*nodes[0], isRA), nodes, isRA, gaps);
}

double ZadaDAlignNodeArrayOnCenterX(double centerX, const NodeList &nodes, bool isRA, const Gaps &gaps)
{
	double half = across.total(nodes, gaps) / 2;
	return across.align(centerX + (isRA ? half : -half), nodes, isRA, gaps);
}

double ZadaDAlignNodeArrayOnBeginLimitX(double beginX, const NodeList &nodes, bool isRA, const Gaps &gaps, LimitOn side,
										double limit)
{
	// The beginning is the row's right edge with isRA, else its left one, so the length is needed
	// when the limit is on the other side. A row of 200 from the left, limited to 500 on the
	// right, begins at 300 at the latest.
	double total = across.total(nodes, gaps);
	if (side == LimitOn::right)
		beginX = std::min(beginX, isRA ? limit : limit - total);
	else
		beginX = std::max(beginX, isRA ? limit + total : limit);
	return across.align(beginX, nodes, isRA, gaps);
}

double ZadaDAlignNodeArrayOnLimitX(const NodeList &nodes, bool isRA, const Gaps &gaps, LimitOn side, double limit)
{
	return nodes.empty() ? 0 : ZadaDAlignNodeArrayOnBeginLimitX(across.edge(*nodes[0], isRA), nodes, isRA, gaps, side, limit);
}

double ZadaDAlignNodeArrayOnBeginY(double beginY, const NodeList &nodes, bool isDown, const Gaps &gaps)
{
	return along.align(beginY, nodes, isDown, gaps);
}

double ZadaDAlignNodeArrayV(const NodeList &nodes, bool isDown, const Gaps &gaps)
{
	return nodes.empty() ? 0 : along.align(along.edge(*nodes[0], isDown), nodes, isDown, gaps);
}

void ZadaDAlignHNodesOnCenterX(const NodeList &nodes, double x, double totalWidth, bool isRA)
{
	// Each node gets an equal share and stands in its middle, whatever its own width: three in 300
	// from x = 0 stand at 50, 150 and 250. The maximum avoids a division by zero for an empty
	// list.
	double share = totalWidth / double(std::max<size_t>(nodes.size(), 1));
	for (size_t i = 0; i < nodes.size(); i++) {
		double middle = (double(i) + 0.5) * share;
		nodes[i]->setPositionX(x + (isRA ? totalWidth - middle : middle));
	}
}

void ZadaDAllTypesAlignNodeArray(const NodeList &nodes, std::string_view direction, const Gaps &gaps)
{
	// With "center", the parent's visible children are all centred, not just the nodes given, and
	// the first gap serves for all. Other words change nothing.
	if (direction == "left" || direction == "right")
		ZadaDAlignNodeArray(nodes, VellDFIsRA(), gaps);
	else if (direction == "center" && !nodes.empty() && nodes[0]->getParent())
		ZadaDToCenter(*nodes[0]->getParent(), gaps.after(0));
}

void ZadaDAlignPos(const Node &reference, Point point, Node &node)
{
	// Positions count from the parent, and the two nodes may have different ones, so the point
	// goes through world coordinates.
	Point world = reference.toWorld(point);
	node.setPosition(node.getParent() ? node.getParent()->toNode(world) : world);
}

// Texts may be smaller than the room they have.
static Size sizeInRow(const Node &node)
{
	Size size = node.getContentSize();
	if (auto label = dynamic_cast<const Label *>(&node))
		size = {std::min(size.width, label->getTextSize().width), std::min(size.height, label->getTextSize().height)};
	return {size.width * node.getScaleX(), size.height * node.getScaleY()};
}

static double centre(Node &node, const Axis &axis, double gap, bool fromHigh)
{
	NodeList shown;
	// Beginning at minus one gap leaves gaps only between nodes. Lengths 40 and 60 with a gap of
	// 10 make 110, and the middles stand at -35 and 25. The returned length has one more gap, 120.
	double total = -gap;
	for (auto &child : node.getChildren())
		if (child->isVisible()) {
			shown.push_back(child);
			total += sizeInRow(*child).*axis.length + gap;
		}
	double passed = 0;
	for (auto &child : shown) {
		double length = sizeInRow(*child).*axis.length, from = passed + length / 2 - total / 2;
		Point position = child->getPosition();
		position.*axis.at = fromHigh ? -from : from;
		// The computed place is the node's middle, so the anchor must be there too.
		child->setAnchorPoint({0.5, 0.5});
		child->setPosition(position);
		passed += length + gap;
	}
	return passed;
}

double ZadaDToCenter(Node &node, double gap, bool reverse)
{
	return centre(node, across, gap, reverse);
}
double ZadaDToVerticalCenter(Node &node, double gap)
{
	// The y axis points upwards, so counting from the high side puts the first child on top.
	return centre(node, along, gap, true);
}

void VellDautoSortPos(Node &node, int perRow, GridFrom from, std::optional<Size> cell)
{
	NodeList children = node.getChildren();
	if (children.empty() || perRow < 1)
		return;
	Size size = cell.value_or(children[0]->getContentSize());
	int count = int(children.size()), rows = (count + perRow - 1) / perRow;
	for (int i = 0; i < count; i++) {
		// With rightCentred a short last row is centred by itself; otherwise it is measured as a
		// full one and keeps to the columns. For three in a row and a width of 100, x is 100, 0,
		// -100, and the other way round from the left.
		int row = i / perRow, inRow = from == GridFrom::rightCentred ? std::min(perRow, count - row * perRow) : perRow;
		double x = size.width * (inRow - 1 - 2 * (i % perRow)) / 2;
		children[size_t(i)]->setPosition(from == GridFrom::left ? -x : x, size.height * (rows - 1 - 2 * row) / 2);
	}
}

bool ZadaDIsNodeVisibleOnScroll(const Widget &widget, const Ref<ScrollView> &scroll, TouchPhase phase)
{
	// Without a scroll view the widget's parent takes its place; without either the answer is
	// false.
	const Node *view = scroll ? scroll.get() : widget.getParent();
	Point finger = phase == TouchPhase::began   ? widget.getTouchBeganPosition()
				   : phase == TouchPhase::moved ? widget.getTouchMovePosition()
												: widget.getTouchEndPosition();
	return view && ZadaDIsPosInScroll(finger, *view);
}

bool ZadaDIsPosInScroll(Point world, const Node &scroll)
{
	return scroll.hits(world);
}

// --- the screen's height

double ZadaDGetDeltaFitHeight()
{
	return director().screen().size.height - 960;
}

void ZadaDNodeFitOffset(Node &node)
{
	fitByMarks(node, ZadaDGetDeltaFitHeight());
}

void fitByMarks(Node &node, double delta)
{
	// A name may carry several marks, and each acts in turn. Top moves by the whole difference,
	// while Center keeps its share of the height: with a delta of 96, 480 becomes 528.
	for (const std::string &mark : util::split(node.getName(), "_"))
		if (mark == "Size")
			node.setContentSize(node.getContentSize().width, node.getContentSize().height + delta);
		else if (mark == "Top")
			node.setPositionY(node.getPositionY() + delta);
		else if (mark == "Center")
			node.setPositionY(node.getPositionY() * (1 + delta / 960));
		else if (mark == "Tile") {
			// An ImageView is tiled through the picture inside it, a Sprite directly; on other
			// nodes the mark does nothing.
			auto image = dynamic_cast<ImageView *>(&node);
			if (auto picture = image ? image->getRenderer().get() : dynamic_cast<Sprite *>(&node))
				picture->setFill(Sprite::Fill::tiled);
		}
}

void ZadaDNodeRootFitOffset(Node &root)
{
	// Only direct children are fitted, neither the root nor anything deeper.
	for (auto &child : NodeList(root.getChildren()))
		ZadaDNodeFitOffset(*child);
}

} // namespace game
