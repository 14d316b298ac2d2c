#pragma once

#include "engine/base/Value.h"

// The bounty chests, and the rules of their places.
namespace game::bountyChestRead {

Value getTaskCfg(int chestID); // {boxTitle, taskID, jumpID, rewardShow, style, element}
int getGuarantees();           // after so many claims comes a great chest
int getFefreshTime();          // so often a day a rest can be ended...
int64_t getCost();             // ...for crystals by the hour
int getTitanBoxID();           // the place that is the alliance's

// What a chest may bring, for BountyChestRewardListView: {pools, poolsName, poolsDesc, poolsReward}.
Value getRewardCfg(int chestID);

} // namespace game::bountyChestRead
