#pragma once

#include "app/common/ItemInfo.h"
#include "app/common/ui/basePanel.h"

namespace game {

// The plainer popup of what was won, for what the player has made or ordered himself: one list, as it is sorted in the bag,
// row after row. Reward::isPlain of gameUtil::commonShowReward() asks for it.
class GetItemView : public basePanel {
public:
	struct Args {
		std::vector<ItemInfo> itemList; // a thing's tag follows it as a thing of its own
		Value title = {};               // deferred or plain; "Rewards" without one
		bool unSort = false;            // they keep their order
		bool isAutoText = false;        // says that heroes who were there already have become something else
		bool hideBlurScreenBG = false, hideRTRendering = false, hidePrePanel = false;
		static Args from(const Value &data);
	};
	explicit GetItemView(Node &layout);
	void onInit(const Args &args);
	void setHandle(std::function<void()> closed) { closed_ = std::move(closed); } // once, for this opening

private:
	void onDestroy(bool cleanup, bool byExit) override;
	std::function<void()> closed_;
};

} // namespace game
