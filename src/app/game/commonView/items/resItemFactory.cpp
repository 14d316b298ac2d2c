/*
 * Fills a node with cells for things, marks such cells and makes buttons explain a thing.
 * createItemsWithParam() orders the things, collects the cells already among the parent's
 * children, adds those that are lacking and fills them; then layOut() arranges the row and adapts
 * a scroll view around it. No list of cells is kept elsewhere, so the children themselves are the
 * state between two fillings. createItem() fills its cell the same way but leaves the layout to
 * the caller.
 */
#include "app/game/commonView/items/resItemFactory.h"

#include "app/common/helpers/animations.h"
#include "app/common/ui/scrollColumn.h"
#include "app/constdef/ItemDef.h"
#include "app/game/commonView/boxes/ResourceTips.h"
#include "app/game/commonView/lists/neededHeight.h"
#include "engine/layout/Container.h"
#include "server/ResourceEnum.h"

namespace game::resItemFactory {

constexpr double cellSize = 96;

std::vector<ItemInfo> sorted(const std::vector<ItemInfo> &things)
{
	// The sort works on Values that hold only part of a thing, so each carries its place, by which
	// the complete ItemInfo is fetched afterwards.
	Value list = Value::list();
	for (size_t i = 0; i < things.size(); i++)
		list.push(Value::table({{"type", things[i].type}, {"id", things[i].id}, {"count", things[i].count}, {"place", i}}));
	ItemDef::SortReward(list);
	std::vector<ItemInfo> ordered;
	for (const Value &entry : list.items())
		ordered.push_back(things[size_t(entry["place"].toWhole())]);
	return ordered;
}

static void fill(CommonItemBase &cell, const ItemInfo &thing, const Items &param)
{
	cell.refreshData({.tItemInfo = thing,
					  .itemScale = param.scale,
					  .itemSize = Size{cellSize * param.scale, cellSize * param.scale},
					  .bSwallowTouches = !param.scrollView,
					  .nodeScroll = param.scrollView,
					  .isHideReplaceRes = param.isHideReplaceRes});
	cell.setItemTouchEnabled(param.isShowDesc);
}

ViewRef<CommonItemBase> createItem(const ItemInfo &thing, const Items &param)
{
	ViewRef<CommonItemBase> cell = CommonItemBase::create();
	if (param.parent)
		param.parent->addChild(Ref<Node>(&cell->node));
	fill(*cell, thing, param);
	return cell;
}

static ScrollView *viewOf(const Node &things) // whose whole content they are
{
	// Two levels up, because the things sit in the view's inner container. A view further out
	// isn't found.
	return dynamic_cast<ScrollView *>(things.getParent() ? things.getParent()->getParent() : nullptr);
}

void layOut(Node &things)
{
	// Begins at the outermost of the nested Containers, since a row that grows also moves what
	// stands around it.
	Node *whole = &things;
	while (dynamic_cast<Container *>(whole->getParent()))
		whole = whole->getParent();
	forceDoLayout(*whole);
	ScrollView *view = viewOf(things);
	if (!view)
		return;
	// Read after the layout, which determines this size.
	Size needed = things.getContentSize();
	Size room = view->getContentSize();
	// The content is never smaller than the view. In a room 400 wide, things needing 300 leave it
	// at 400 and not draggable; 550 makes it 550 and draggable.
	view->setInnerContainerSize({std::max(room.width, needed.width), std::max(room.height, needed.height)});
	view->setTouchEnabled(needed.width > room.width || needed.height > room.height);
	view->getDirection() == ScrollView::horizontal ? UIUtil::jumpToBeginning(*view) : view->jumpToTop();
	auto height = view->as<NeededHeight>();
	height->points = height->least = needed.height;
}

void createItemsWithParam(const Items &asked)
{
	Items param = asked;
	if (ScrollView *view = viewOf(*param.parent); view && !param.scrollView)
		param.scrollView = Ref<ScrollView>(view);
	std::vector<ViewRef<CommonItemBase>> cells;
	for (const Ref<Node> &child : param.parent->getChildren())
		if (auto cell = child->has<CommonItemBase>())
			cells.push_back(cell);
	std::vector<ItemInfo> things = param.unSort ? param.resCfgs : sorted(param.resCfgs);
	while (cells.size() < things.size()) {
		cells.push_back(CommonItemBase::create());
		param.parent->addChild(Ref<Node>(&cells.back()->node));
	}
	// Cells left over are hidden and stay children, so a longer list finds them again: three
	// things after five leave two hidden.
	for (size_t i = 0; i < cells.size(); i++) {
		cells[i]->node.setVisible(i < things.size());
		if (i < things.size())
			fill(*cells[i], things[i], param);
	}
	layOut(*param.parent);
}

void markItem(const Ref<Node> &cell, Mark mark)
{
	constexpr const char *glow = "effect_ui_signRecharge_shineWeak";
	constexpr Color dark{170, 170, 170}, lit{255, 255, 255};
	// Tint, tick and glow are each set or taken back, so a cell can go from one mark to another.
	cell->setCascadeColorEnabledEx(true);
	cell->setColor(mark == Mark::taken ? dark : lit);
	Ref<Node> hook = cell->find("iconHook"), before = cell->find(glow);
	hook->setVisible(mark == Mark::taken);
	if (mark != Mark::glows && before)
		before->removeFromParent();
	// A glow that is already there stays, or a second one would be laid over it.
	if (mark != Mark::glows || before)
		return;
	Size size = cell->getContentSize();
	Ref<Node> light = ZadaDPlayCreatorAnim(*cell, {.layout = glow, .addToObj = cell, .loop = true}).node;
	light->setPosition(size.width / 2, size.height / 2);
	// Scaled by the cell's width: 48 instead of 96 gives half the size.
	light->setScale(size.width / cellSize);
}

void markItems(const Node &row, Mark mark)
{
	for (const Ref<Node> &cell : row.getChildren())
		if (cell->has<CommonItemBase>())
			markItem(cell, mark);
}

void onBtnItem(const Ref<Button> &button, const ItemInfo &thing, const Ref<ScrollView> &scroll)
{
	button->setSwallowTouches(!scroll);
	button->setMovableClickDisabled(true);
	if (scroll)
		button->setCheckScroll(scroll);
	using resourceMsgUtil::ViewType; // an item is told of in short, the rest has more to show
	ViewType viewType = thing.type == ResourceTypeEnum::ITEM ? ViewType::SIMPLE : ViewType::DETAIL;
	button->setClickCallback(
		[button = button.get(), thing, viewType] { resourceMsgUtil::showResTabView(thing, *button, viewType); });
}

} // namespace game::resItemFactory
