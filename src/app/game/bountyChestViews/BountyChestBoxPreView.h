#pragma once

#include "app/common/ui/touchPanel.h"

namespace game {

// Tells when a place's next bounty chest comes and what it holds, and brings it at once for crystals.
class BountyChestBoxPreView : public touchPanel {
public:
	struct Args {
		int index = 0; // of the place
		static Args from(const Value &data) { return {data.toInt()}; }
	};
	explicit BountyChestBoxPreView(Node &layout);
	void onInit(const Args &args);

protected:
	void onMessageListener() override;

private:
	void refresh();
	void confirm();
	int index_ = 0;
};

} // namespace game
