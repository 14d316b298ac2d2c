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
		int chestID = 0;
		Value cfg = {}; // instead of a chest: {pools, poolsName, poolsDesc, poolsReward}
		static Args from(const Value &data) { return {data["chestID"].toInt(), data["cfg"]}; }
	};
	explicit BountyChestRewardListView(Node &layout) : touchPanel(layout) {}
	void onInit(const Args &args);

protected:
	void onMessageListener() override;

private:
	void fill();
	Args shown_;
};

} // namespace game
