#pragma once

#include "app/common/ItemInfo.h"

#include <vector>

// The path of prosperity: its levels with their rewards, its quests and its passes. rewardIndex: the set of rewards of the
// season.
namespace game::PathProsperityRead {

int getPathProsperityRewardLv();            // the last level with rewards; beyond it come boxes
int64_t getProsperRewardExpNeed(int level); // to come there from the level before; one beyond the last: to the next box
Value getProsperRewardComReward(int level,
								int rewardIndex); // [[type, id, count]...] for everybody; of one beyond the last: the box's
Value getProsperRewardAdvReward(int level, int rewardIndex); // of the pass; nothing: there is none
std::vector<int> getAdvLevelList();                          // levels that are shown from afar, from the lowest on
int64_t getPathProsperityExpPerDiamond();

Value getTaskPoolCfg(int questID); // {titleText, text, taskConfigID, iconID, expReward}; nothing: there is none

// The two ways to buy the pass.
enum Gift { normal = 1, senior };
struct GiftCfg {
	int64_t goodsID = 0, paymentID = 0;
	Value name; // the text's id
	std::string price;
	std::vector<ItemInfo> reward; // that comes at once
};
GiftCfg getProsperGift(int id);

} // namespace game::PathProsperityRead
