#pragma once

#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/items/owned.h"

namespace game {

// Asks whether to sell, and tells what it brings.
class ItemSellView : public touchPanel {
public:
	struct Args {
		int64_t itemCfgID = 0, num = 0;
		OwnedCall<> confirmHandler = {}, cancelHandler = {};
		static Args from(const Value &data) { return {data["itemCfgID"].toWhole(), data["num"].toWhole(), {}, {}}; }
	};
	explicit ItemSellView(Node &layout);
	void onInit(const Args &args);

private:
	void answer(OwnedCall<> Args::*handler);
	Args args_;
};

} // namespace game
