/*
 * Reads the levels of the path of prosperity, its quests and its passes from server tables. The
 * last row of prosper_level isn't an ordinary level but stands for the boxes that follow, and both
 * the last level and the experience needed are worked out from that. A pass is put together from
 * two tables, its own row and the goods it refers to.
 */
#include "app/common/read/PathProsperityRead.h"

#include "app/common/ConfigManager.h"
#include "app/common/read/tradeRead.h"
#include "app/common/things.h"

#include <algorithm>

namespace game::PathProsperityRead {

static const Value &levels()
{
	return gConfig->getServerTable("prosper_level");
}

int getPathProsperityRewardLv()
{
	// With 51 rows the last level is 50 and row 51 is the box's. This needs rows numbered from 1
	// without gaps.
	return std::max(1, static_cast<int>(levels().size()) - 1);
}
int64_t getProsperRewardExpNeed(int level)
{
	// Levels past the box's row read that row again: with 51 rows, level 60 takes row 51. The
	// result is at least 1, so it can serve as a divisor.
	return std::max<int64_t>(1, levels()[std::min(level, getPathProsperityRewardLv() + 1)]["expNeed"].toWhole());
}
Value getProsperRewardComReward(int level, int rewardIndex)
{
	return levels()[level]["comReward"].at(rewardIndex);
}
Value getProsperRewardAdvReward(int level, int rewardIndex)
{
	return levels()[level]["advReward"].at(rewardIndex);
}

std::vector<int> getAdvLevelList()
{
	std::vector<int> list;
	for (auto [level, row] : levels().entries())
		if (row["isAdv"].toBool())
			list.push_back(level.toInt());
	// Callers get ascending levels whatever order the table yields them in.
	std::sort(list.begin(), list.end());
	return list;
}

int64_t getPathProsperityExpPerDiamond()
{
	return std::max<int64_t>(1, gConfig->getServerConfig("prosper_variable", 1, true)["expPerDiamond"].at(3).toWhole());
}

Value getTaskPoolCfg(int questID)
{
	return gConfig->getServerConfig("prosper_pool", questID, true);
}

GiftCfg getProsperGift(int id)
{
	// The pass's row has only the name and the goods' id; payment, price and contents come from
	// the goods.
	Value gift = gConfig->getServerConfig("prosper_gift", id, true), goods = tradeRead::getGiftCfg(gift["configNewID"].toWhole());
	return {.goodsID = gift["configNewID"].toWhole(),
			.paymentID = goods["paymentID"].toWhole(),
			.name = gift["name"],
			.price = goods["price"].toText(),
			.reward = thingsOf(goods["content"])};
}

} // namespace game::PathProsperityRead
