#pragma once

#include "app/common/things.h"
#include "app/game/commonView/items/CommonItemBase.h"

// Rows and grids of things, and buttons that explain one.
namespace game::resItemFactory {

// Shows things in a row or grid of the layout, with one cell for each. Filled again, the row reuses its cells.
//
//	resItemFactory::createItemsWithParam({.resCfgs = rewards, .parent = child("rowRewards"), .scale = 0.8});
//
// The layout decides what happens when there are more things than room. A grid begins new lines, and the rows and columns around
// the grid grow with it. In a scroll view of their own, the things can be dragged. A box around such a view gets lower when
// the things need less height than the layout gives them.
struct Items {
	std::vector<ItemInfo> resCfgs;
	Ref<Node> parent;
	double scale = 1;
	Ref<ScrollView> scrollView = {}; // the one around them: a drag on a cell moves it and is no tap
	bool unSort = false;             // they keep their order
	bool isShowDesc = true;          // off: they don't answer to taps
	bool isHideReplaceRes = false;   // see CommonItemBase
};
void createItemsWithParam(const Items &param);
void layOut(Node &things); // arranges such a row again after other cells were added
// A single cell with the same options; without a parent the caller places it.
ViewRef<CommonItemBase> createItem(const ItemInfo &thing, const Items &param = {});

// How a reward stands: one that waits or is worth much glows, one that has been taken is dark and ticked off. For any cell with
// an "iconHook".
enum class Mark { none, glows, taken };
void markItem(const Ref<Node> &cell, Mark mark);
void markItems(const Node &row, Mark mark); // all that createItemsWithParam() has put there

// Makes any button explain a thing when it is tapped. With `scroll`, the list around the button can still be dragged.
void onBtnItem(const Ref<Button> &button, const ItemInfo &thing, const Ref<ScrollView> &scroll = nullptr);

using game::thingsOf;
std::vector<ItemInfo> sorted(const std::vector<ItemInfo> &things); // as rewards are shown

} // namespace game::resItemFactory
