#pragma once

#include "app/common/things.h"
#include "app/game/commonView/items/CommonItemBase.h"

// Rows and grids of things, and buttons that explain one.
namespace game::resItemFactory {

// One cell a thing, in a row or grid of the layout. Filled again, it uses its cells again.
//
//	resItemFactory::createItemsWithParam({.resCfgs = rewards, .parent = child("rowRewards"), .scale = 0.8});
//
// The layout says what becomes of more things than find room. A grid begins new lines, and the rows and columns that it stands in
// grow with it: a row of a list, for instance, that is a Row itself. What stands in a scroll view of its own can be dragged then;
// in a box that one is as high as the things need, and its layout gives the most.
struct Items {
	std::vector<ItemInfo> resCfgs;
	Ref<Node> parent;
	double scale = 1;
	Ref<ScrollView> scrollView = {}; // its drags are no taps, and go through to it
	bool unSort = false;             // they keep their order
	bool isShowDesc = true;          // off: they don't answer to taps
	bool isHideReplaceRes = false;   // see CommonItemBase
};
void createItemsWithParam(const Items &param);
void layOut(Node &things); // the same, after other cells have come into such a row
// A single one with the same wishes; without a parent the caller places it.
ViewRef<CommonItemBase> createItem(const ItemInfo &thing, const Items &param = {});

// How a reward stands: one that waits or is worth much glows, one that has been taken is dark and ticked off. For any cell with
// an "iconHook".
enum class Mark { none, glows, taken };
void markItem(const Ref<Node> &cell, Mark mark);
void markItems(const Node &row, Mark mark); // all that createItemsWithParam() has put there

// A tap on any button tells what the thing is; lists below it can be dragged.
void onBtnItem(const Ref<Button> &button, const ItemInfo &thing, const Ref<ScrollView> &scroll = nullptr);

using game::thingsOf;
std::vector<ItemInfo> sorted(const std::vector<ItemInfo> &things); // as rewards are shown

} // namespace game::resItemFactory
