#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/common/ui/basePanel.h"

namespace game {

// What follows a battle: how it went, what it has brought, and where to go next.
class RewardView : public basePanel {
public:
	struct Args {
		bool isWin = false;
		int resultTag = 0, battleType = 0;
		Value battleData, recordData;
	};
	explicit RewardView(engine::Node &layout);
	void onInit(const Args &args);

	// Ends when the player has chosen where to go; by then gBattleMgr knows it (setBattleEndJumpData).
	Tab tabWaitSelectJump();

private:
	void choose(int jumpID);
	bool isChosen_ = false;
};

} // namespace game
