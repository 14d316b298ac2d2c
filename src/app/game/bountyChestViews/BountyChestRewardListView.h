#pragma once

#include "app/common/ui/touchPanel.h"

namespace game {

// One of a chest's pools: its name, what the player gets of it, and all that it may bring.
class bountyChestRewardListItem : public View {
public:
	struct Pool {
		Value poolsName, poolsDesc, poolsReward; // texts' ids; [[type, id, count]...]
	};
	using View::View;
	void init(const Pool &pool);
};

// What a chest, or anything else with pools, may bring.
class BountyChestRewardListView : public touchPanel {
public:
	struct Args {
		Value cfg; // {pools, poolsName, poolsDesc, poolsReward}: bountyChestRead::getRewardCfg()
		static Args from(const Value &data);
	};
	explicit BountyChestRewardListView(Node &layout) : touchPanel(layout) {}
	void onInit(const Args &args);
};

} // namespace game
