/*
 * Builds scroll views around nodes that exist already, either as a wheel or as a fixed grid. The
 * two wheels pass through wheelOf(), which lays a ListWheel over a commonScrollView and pads the
 * ends so that the first and last node can reach the middle. The grids place their nodes directly
 * and need no cells; the one-row and one-column forms only set the direction and a line length of
 * one.
 */
#include "app/game/commonView/lists/scrollContainers.h"

#include "app/game/commonView/lists/ListWheel.h"
#include "app/game/gameFlow/sdk/soundAux.h"

#include <cmath>

namespace game {

namespace {

// Each node is the cell of its own record.
Cells cellsOfNodes(const NodeList &items, Size size)
{
	Cells cells;
	cells.count = items.size();
	cells.size = size;
	cells.make = [items](size_t index) { return items[index]; };
	cells.fill = [](Node &, size_t) {};
	// A kind of its own for each index keeps a node from being taken for another record, which the
	// empty fill couldn't put right.
	cells.kind = [](size_t index) { return int(index); };
	return cells;
}

Ref<ScrollView> wheelOf(const NodeList &items, Size viewSize, Size cell, commonScrollView::Options options, int current,
						std::function<void(commonScrollView &of, Node &item)> bend = {})
{
	auto scroll = make<ScrollView>(viewSize, options.nodeDirection == gScrollViewNodeDirection::left ? ScrollView::horizontal
																									 : ScrollView::vertical);
	auto list = scroll->as<commonScrollView>();
	ListWheel::Options look;
	if (bend)
		look.updateWheelNodeHandler = [list, bend = std::move(bend)](Node &item) { bend(*list, item); };
	list->add(std::make_unique<ListWheel>(*list, look));
	options.fixedNodeSize = cell;
	list->init(cellsOfNodes(items, cell), options);
	// Without nodes there is no index to turn to. The index counts from 1, as the callers pass it.
	if (!items.empty())
		list->scrollToWheelIndex(current, true);
	return scroll;
}

} // namespace

Ref<ScrollView> ZadaDCreateWheelScrollView(const NodeList &items, Size viewSize, double cellHeight, std::optional<double> radius,
										   double x, bool sound)
{
	// A view 300 high with cells of 60 gets 120 above and below.
	double room = (viewSize.height - cellHeight) / 2; // so that the ends reach the middle
	commonScrollView::Options options{.paddingTop = room, .paddingBottom = room};
	if (sound)
		options.selWheelNodeHandler = [](int) { soundAux->playClick(); };
	// The radius is at least 1, as it divides the distance; a radius of 0 would otherwise break
	// the sum.
	auto bend = [round = std::max(1.0, radius.value_or(viewSize.width)), x](commonScrollView &list, Node &cell) {
		// Held at 1, so that the root below never gets a negative number, however far away the
		// cell is.
		double away = std::min(1.0, std::abs(cell.box().centre().y - list.shown().middle()) / round);
		// Follows a circle: with radius 100, a cell 60 from the middle has away = 0.6, the root is
		// 0.8, and it moves 20 to the right. The anchor's share is added because a position is
		// that of the anchor, while x means the left edge.
		cell.setPositionX(x + round * (1 - std::sqrt(1 - away * away)) + cell.getAnchorPoint().x * cell.getContentSize().width);
	};
	return wheelOf(items, viewSize, {viewSize.width, cellHeight}, options, 1, bend);
}

Ref<ScrollView> ZadaDCreateTransverseScrollView(const NodeList &items, Size viewSize, double cellWidth,
												std::optional<int> current)
{
	double room = (viewSize.width - cellWidth) / 2;
	// Without a given index the wheel starts at half the count: the second of five, and the first
	// where there is only one.
	return wheelOf(items, viewSize, {cellWidth, viewSize.height},
				   {.nodeDirection = gScrollViewNodeDirection::left, .paddingLeft = room, .paddingRight = room},
				   current.value_or(std::max(1, int(items.size()) / 2)));
}

Ref<ScrollView> ZadaDCreateScrollGrid(const ScrollGrid &params, const NodeList &items)
{
	auto scroll = make<ScrollView>(params.size, params.direction);
	bool isSideways = params.direction == ScrollView::horizontal;
	// Rounds up, so that a line begun counts as a whole one: 7 nodes at 3 a line make 3 lines.
	int perLine = std::max(1, params.perLine), lines = (int(items.size()) + perLine - 1) / perLine;
	int columns = isSideways ? lines : perLine, rows = isSideways ? perLine : lines;
	scroll->setInnerContainerSize({columns * params.cell.width, rows * params.cell.height});
	double top = scroll->getInnerContainerSize().height;
	for (int i = 0; i < int(items.size()); i++) {
		// The line fills first, then the next one begins. At 3 a line the node with i = 5 stands
		// in column 2, row 1 of an upright grid, but in column 1, row 2 of a sideways one.
		int column = isSideways ? i / perLine : i % perLine, row = isSideways ? i % perLine : i / perLine;
		items[size_t(i)]->setAnchorPoint({0.5, 0.5});
		// Rows count downwards while y grows upwards, hence the subtraction from the top. The half
		// steps go with the anchor in the middle of the node.
		items[size_t(i)]->setPosition((column + 0.5) * params.cell.width, top - (row + 0.5) * params.cell.height);
		scroll->addChild(items[size_t(i)]);
	}
	scroll->jumpToTop();
	return scroll;
}

Ref<ScrollView> ZadaDCreateHorizontalScrollGrid(ScrollGrid params, const NodeList &items)
{
	params.direction = ScrollView::horizontal;
	params.perLine = 1;
	return ZadaDCreateScrollGrid(params, items);
}

Ref<ScrollView> ZadaDCreateVerticalScrollGrid(ScrollGrid params, const NodeList &items)
{
	params.direction = ScrollView::vertical;
	params.perLine = 1;
	return ZadaDCreateScrollGrid(params, items);
}

} // namespace game
