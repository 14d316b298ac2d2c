#pragma once

#include "app/common/ui/touchPanel.h"

namespace game {

// Sells a growth fund: all that it pays, first what the buyer can claim at once, then what he has still to reach. It closes when
// the fund has come.
class GrowthFundReward : public touchPanel {
public:
	struct Args {
		int mainId = 1;
		static Args from(const Value &data) { return {data.toInt(1)}; }
	};
	explicit GrowthFundReward(Node &layout);
	void onInit(const Args &args);

protected:
	void onMessageListener() override;

private:
	void showRewards();
	int mainId_ = 1;
};

} // namespace game
