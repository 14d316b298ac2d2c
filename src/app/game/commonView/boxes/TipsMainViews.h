#pragma once

#include "app/common/ui/touchPanel.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/InsufficientTipsCtrl.h"

namespace game {

// Something runs short: how much the player has, what in the bag holds more of it, and where there is more.
// InsufficientTipsCtrl opens it.
class TipsMainViews : public touchPanel {
public:
	struct Args : InsufficientTipsCtrl::Shortage {
		Args(const Shortage &shortage = {}) : Shortage(shortage) {}
		explicit Args(const Value &data) : Shortage{data["nTipsID"].toInt(), data["minCost"].toWhole()} {}
	};
	explicit TipsMainViews(Node &layout);
	void onInit(const Args &args);

private:
	void onMessageListener() override;
	void onRestore() override { fill(); }
	void fill();
	std::vector<Value> helpfulThings() const; // of the bag

	Args args_;
};

} // namespace game
