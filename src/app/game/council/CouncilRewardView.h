#pragma once

#include "app/common/ui/touchPanel.h"

namespace game {

// What the lord gets for each post of the council when the first hero has reached it.
class CouncilRewardView : public touchPanel {
public:
	explicit CouncilRewardView(Node &layout) : touchPanel(layout) {}
	void onInit() { updateScrollView(); }

private:
	class Row;
	void onMessageListener() override;
	void onRestore() override { updateScrollView(); }
	void updateScrollView();
};

} // namespace game
