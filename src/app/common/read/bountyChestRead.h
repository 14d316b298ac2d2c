#pragma once

#include "engine/base/Value.h"

// The bounty chests, and the rules of their places.
namespace game::bountyChestRead {

// What a chest holds is always the same, or grows with the player's rank in the arena, or with the lands that he has freed.
enum Type { common = 1, competition, chapter };

Value getTaskCfg(int chestID); // {boxTitle, taskID, jumpID, style, element, type}
Value getReward(int chestID);  // what it holds for the player now
int getGuarantees();           // after so many claims comes a great chest
int getFefreshTime();          // how many times a day the player may pay to end a chest's resting time
int64_t getCost();             // the crystals that an hour of resting time costs then
int getTitanBoxID();           // the place that is the alliance's

// What a chest may bring, for BountyChestRewardListView: {pools, poolsName, poolsDesc, poolsReward}.
Value getRewardCfg(int chestID);

} // namespace game::bountyChestRead
