#pragma once

#include "app/common/ItemInfo.h"
#include "app/common/ui/basePanel.h"

namespace game {

// What a chest holds, in a row of cells above a point of the screen. Each explains itself; a touch beside them closes it.
class ItemQuickLookTipView : public basePanel {
public:
	struct Args {
		std::vector<ItemInfo> things;
		Point at;                            // of the screen
		size_t maxCount = 3;                 // more aren't shown
		bool notAdjust = false;              // it stays in the middle above the point, over the screen's edge too
		static Args from(const Value &data); // {rewards, x, y, maxCount, notAdjust}
	};
	explicit ItemQuickLookTipView(Node &layout);
	void onInit(const Args &args);

private:
	void onMessageListener() override;
	void onRestore() override { closePanel(); }
};

} // namespace game
