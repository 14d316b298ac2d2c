/*
 * Finds what a bounty chest holds for the player at this moment, and the rules of its places. The
 * reward depends on the table and on live progress, which the controllers are asked for on each
 * call, so a result may go out of date.
 */
#include "app/common/read/bountyChestRead.h"

#include "app/common/ConfigManager.h"
#include "app/game/gameFlow/ctrl/ctrlModule/competition/competitionCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/tasks/BountyChestCtrl.h"

#include <algorithm>

namespace game::bountyChestRead {

static Value variable(const char *name)
{
	return gConfig->getServerConfig("bounty_variable", 1, true)[name];
}

Value getTaskCfg(int chestID)
{
	return gConfig->getServerConfig("bounty_chest", chestID, true);
}
Value getReward(int chestID)
{
	Value row = getTaskCfg(chestID), shown = row["rewardShow"];
	// Only these two types have steps; for others the step is 0 and the whole column is the
	// reward.
	int64_t step = row["type"] == int(competition) ? ctrl<competitionCtrl>().getCurRankId()
				   : row["type"] == int(chapter)   ? ctrl<BountyChestCtrl>().getBattleStage()
												   : 0;
	// Steps past the end keep the last reward: with 4 entries, step 6 takes the fourth.
	return step ? shown.at(std::min(step, int64_t(shown.size()))) : shown;
}
int getGuarantees()
{
	// Never less than 1, even if the table has 0.
	return std::max(1, variable("guarantees").toInt());
}
int getFefreshTime()
{
	return variable("fefreshTime").toInt();
}
int64_t getCost()
{
	return variable("cost").toWhole();
}
int getTitanBoxID()
{
	return variable("titanBoxID").toInt();
}

Value getRewardCfg(int chestID)
{
	// The three lists run side by side, one entry for each pool, so whatever is added to one must
	// be added to all.
	Value row = getTaskCfg(chestID), names = Value::list({725131}), texts = Value::list({725132}),
		  rewards = Value::list({getReward(chestID)});
	if (row["lucky"]) {
		names.push(725133);
		texts.push(725134);
		rewards.push(row["lucky"]);
	}
	return Value::table({{"pools", names.size()}, {"poolsName", names}, {"poolsDesc", texts}, {"poolsReward", rewards}});
}

} // namespace game::bountyChestRead
