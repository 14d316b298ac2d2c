#pragma once

#include "engine/base/Value.h"

// The bounty chests, and the rules of their places.
namespace game::bountyChestRead {

Value getTaskCfg(int chestID); // {boxTitle, taskID, jumpID, rewardShow, style, element}
int getGuarantees();           // after so many claims comes a great chest
int getFefreshTime();          // so often a day a rest can be ended...
int64_t getCost();             // ...for crystals by the hour

} // namespace game::bountyChestRead
