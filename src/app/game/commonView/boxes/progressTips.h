#pragma once

#include "app/constdef/TargetTipDef.h"

#include "engine/base/Value.h"

#include <cstdint>
#include <vector>

// Toasts that tell how the player gets on. They take no touches and go by themselves.
namespace game {

// A task has gone on or is complete: a banner at the lower left, one after another. What it says stands in the table
// target_tips. None comes while a guide plays.
struct TaskProgress {
	bool isComplete = false;
	int64_t curProgress = 0, addProgress = 0, allProgress = 0; // now, gained, needed
	Value what = {}; // a deferred text: the deed that is done, in place of the table's words
};
void ZadaDShowTaskTip(int taskType, int64_t taskID, const TaskProgress &progress);

// The kingdom has become stronger: by what these kinds (KingdomPowerEnum) have gained since the player was told last.
void ZadaDShowKingdomPowerTip(const std::vector<int> &typeList);
struct PowerGain {
	bool addTotal = false; // it also counts as told, in the sum...
	int addType = 0;       // ...and for this kind
};
void ZadaDShowKingdomPowerValTip(int64_t gain, PowerGain record = {});
void ZadaDCloseKingdomPowerTip();

} // namespace game
