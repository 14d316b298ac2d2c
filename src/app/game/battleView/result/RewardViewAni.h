#pragma once

#include "app/common/ItemInfo.h"
#include "app/common/tabMachine/Flow.h"
#include "engine/widget/ScrollView.h"

// How the screens after a battle reveal what it has brought: cell after cell with a sound each, and a long list moves along.
namespace game::RewardViewAni {

struct RewardList {
	Ref<ScrollView> scrollView; // whose children are the cells (CommonItemBase)
	Ref<Node> mask;             // keeps touches away meanwhile
	const char *cue = nullptr;  // for all cells; without one it goes by their rarity
	double pace = 0.3;          // seconds from one to the next
};
void createList(ScrollView &scroll,
				const std::vector<ItemInfo> &things); // cells, still unseen; more than five begin at the left and scroll
Tab tabShowReward(const RewardList &items, const RewardList &heroes); // things first
Tab tabShowRewardItems(const RewardList &list);

} // namespace game::RewardViewAni
