#pragma once

#include "app/common/ui/touchPanel.h"

namespace game {

// Asks whether to sell, and tells what it brings.
class ItemSellView : public touchPanel {
public:
	struct Args {
		int64_t itemCfgID = 0, num = 0;
		std::function<void()> confirmHandler = {}, cancelHandler = {};
		static Args from(const Value &data) { return {data["itemCfgID"].toWhole(), data["num"].toWhole(), {}, {}}; }
	};
	explicit ItemSellView(Node &layout);
	void onInit(const Args &args);

private:
	void answer(std::function<void()> Args::*handler);
	Args args_;
};

} // namespace game
