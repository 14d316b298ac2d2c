#include "app/game/commonView/lists/scrollContainers.h"

#include "app/game/commonView/lists/ListWheel.h"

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
	cells.kind = [](size_t index) { return int(index); };
	return cells;
}

Ref<ScrollView> wheelOf(const NodeList &items, Size viewSize, Size cell, commonScrollView::Options options, int current)
{
	auto scroll = make<ScrollView>(viewSize, options.nodeDirection == gScrollViewNodeDirection::left ? ScrollView::horizontal
																									 : ScrollView::vertical);
	auto list = scroll->as<commonScrollView>();
	list->add(std::make_unique<ListWheel>(*list, ListWheel::Options{}));
	options.fixedNodeSize = cell;
	list->init(cellsOfNodes(items, cell), options);
	if (!items.empty())
		list->scrollToWheelIndex(current, true);
	return scroll;
}

} // namespace

Ref<ScrollView> ZadaDCreateWheelScrollView(const NodeList &items, Size viewSize, double cellHeight)
{
	double room = (viewSize.height - cellHeight) / 2; // so that the ends reach the middle
	return wheelOf(items, viewSize, {viewSize.width, cellHeight}, {.paddingTop = room, .paddingBottom = room}, 1);
}

Ref<ScrollView> ZadaDCreateTransverseScrollView(const NodeList &items, Size viewSize, double cellWidth,
												std::optional<int> current)
{
	double room = (viewSize.width - cellWidth) / 2;
	return wheelOf(items, viewSize, {cellWidth, viewSize.height},
				   {.nodeDirection = gScrollViewNodeDirection::left, .paddingLeft = room, .paddingRight = room},
				   current.value_or(std::max(1, int(items.size()) / 2)));
}

Ref<ScrollView> ZadaDCreateScrollGrid(const ScrollGrid &params, const NodeList &items)
{
	auto scroll = make<ScrollView>(params.size, params.direction);
	bool isSideways = params.direction == ScrollView::horizontal;
	int perLine = std::max(1, params.perLine), lines = (int(items.size()) + perLine - 1) / perLine;
	int columns = isSideways ? lines : perLine, rows = isSideways ? perLine : lines;
	scroll->setInnerContainerSize({columns * params.cell.width, rows * params.cell.height});
	double top = scroll->getInnerContainerSize().height;
	for (int i = 0; i < int(items.size()); i++) {
		int column = isSideways ? i / perLine : i % perLine, row = isSideways ? i % perLine : i / perLine;
		items[size_t(i)]->setAnchorPoint({0.5, 0.5});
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
