#pragma once

#include "app/common/ItemInfo.h"
#include "app/common/ui/basePanel.h"
#include "app/game/commonView/items/owned.h"

namespace game {

// What a report or a decision has brought: its text, and below it the things in rows of four, each row pushing the
// ones before it upwards. It closes by a tap when all of them are there.
class GetItemWithTextView : public basePanel {
public:
	struct Args {
		std::vector<ItemInfo> itemList;
		Value title = {}, describe = {}; // deferred or plain
		static Args from(const Value &data);
	};
	explicit GetItemWithTextView(Node &layout);
	void onInit(const Args &args);
	void setHandle(const Owner &owner, std::function<void()> handler) { closed_ = owned(owner, std::move(handler)); }

private:
	void onDestroy(bool cleanup, bool byExit) override;
	std::function<void()> closed_;
};

} // namespace game
