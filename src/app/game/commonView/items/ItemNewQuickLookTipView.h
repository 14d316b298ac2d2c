#pragma once

#include "app/common/ItemInfo.h"
#include "app/common/ui/basePanel.h"
#include "engine/text/Label.h"

namespace game {

// A bubble beside a tapped item: what it is, how many are owned, how long it lasts, and ways to more of it. The next
// touch closes it, wherever it goes. resourceMsgUtil::showItemTips() opens it.
class ItemNewQuickLookTipView : public basePanel {
public:
	struct Args {
		ItemInfo item;
		static Args from(const Value &entry) { return {ItemInfo::from(entry)}; }
	};
	explicit ItemNewQuickLookTipView(Node &layout);
	void onInit(const Args &args) { init(args.item); }
	void init(const ItemInfo &item);
	// The arrow may point beside the node; where that is scaled by more than its parent, its height is told too.
	void adjustTips(Node &target, Point arrowShift = {}, std::optional<double> objCountScaleY = {});
	Point getTopPosition() const { return nodeTips->getPosition(); }

private:
	void showLimitTime(int64_t itemID);

	Ref<Node> nodeTips = child("nodeTips");
};

} // namespace game
