#pragma once

#include "app/common/ItemInfo.h"
#include "app/common/ui/basePanel.h"
#include "app/game/commonView/items/owned.h"
#include "engine/widget/ScrollView.h"

namespace game {

// All that a chest or pack holds, in a bubble beside it. A tap on a cell does what the opener says, or explains the thing; so
// does holding it. A touch beside the bubble closes it, wherever it goes.
//
//	gUIMgr->showTip<CommonItemListView>({.rewards = chest})->adjustTips(*btnChest);
class CommonItemListView : public basePanel {
public:
	struct Args {
		std::vector<ItemInfo> rewards;
		size_t widthNum = 5, maxRow = 3;       // columns; rows that are seen at once
		OwnedCall<ItemInfo> touchHandler = {}; // a tap; without one it explains the thing
		static Args from(const Value &data);   // {rewards, widthNum, maxRow}
	};
	explicit CommonItemListView(Node &layout);
	void onInit(const Args &args);
	void adjustTips(Node &target);
	Point getTopPosition() const { return nodeTips->getPosition(); }

private:
	Ref<Node> nodeTips = child("nodeTips");
	Ref<ScrollView> scrollView = child<ScrollView>("scrollView");
};

} // namespace game
