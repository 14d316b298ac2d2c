#pragma once

#include "app/common/ItemInfo.h"
#include "app/common/ui/basePanel.h"
#include "app/game/commonView/items/owned.h"
#include "engine/widget/ScrollView.h"

namespace game {

class CommonItemView;

// All that a chest or pack holds, in a bubble beside it. A tap on a cell does what the opener says, or explains the thing; so
// does holding it. A touch beside the bubble closes it, wherever it goes.
//
//	gUIMgr->showTip<CommonItemListView>({.rewards = chest})->adjustTips(*btnChest);
class CommonItemListView : public basePanel {
public:
	struct Args {
		std::vector<ItemInfo> rewards;
		size_t widthNum = 5, maxRow = 3;                              // columns; rows that are seen at once
		OwnedCall<ItemInfo> touchHandler = {};                        // a tap; without one it explains the thing
		OwnedCall<CommonItemView &, ItemInfo> itemUpdateHandler = {}; // a cell has been filled: what the opener adds to it
		std::optional<Size> itemSize = {};                            // the room of a cell; else the layout's
		static Args from(const Value &data);                          // {rewards, widthNum, maxRow}
	};
	explicit CommonItemListView(Node &layout);
	void onInit(const Args &args);
	void adjustTips(Node &target, Point arrowShift = {}, std::optional<double> objCountScaleY = {}); // as for an item's tip
	void updateAllItem();                                                                            // fills all cells again
	Point getTopPosition() const { return nodeTips->getPosition(); }

private:
	Ref<Node> nodeTips = child("nodeTips");
	Ref<ScrollView> scrollView = child<ScrollView>("scrollView");
};

} // namespace game
