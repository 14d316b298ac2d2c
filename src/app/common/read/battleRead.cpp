/*
 * Reads the rules of a battle type from its row in battle_config, a column for each question. Bans
 * and hints are on only where the column is exactly 1.
 */
#include "app/common/read/battleRead.h"

#include "app/common/ConfigManager.h"

namespace game::battleRead {

static Value getCfg(int battleType)
{
	return gConfig->getServerConfig("battle_config", battleType, true);
}

int battleConfig_get_reviveCount(int battleType)
{
	return getCfg(battleType)["reviveCount"].toInt();
}

// The last price holds for all later times.
Value battleConfig_get_reviveCost(int battleType, int times)
{
	// times counts the revivals already made, while prices count from 1. With three prices, 0
	// takes the first, 2 the third, and 5 is held at the third too.
	Value prices = getCfg(battleType)["reviveCost"];
	return prices.at(std::min<int64_t>(times + 1, int64_t(prices.size())));
}

int battleConfig_get_timeLimitShowTime(int battleType)
{
	return getCfg(battleType)["timeLimitShowTime"].toInt();
}
int battleConfig_get_countdownShowType(int battleType)
{
	return getCfg(battleType)["countdownShowType"].toInt();
}
bool battleConfig_isAutoBattleBan(int battleType)
{
	return getCfg(battleType)["isAutoBattleBan"] == 1;
}
bool battleConfig_isSpeedUpBan(int battleType)
{
	return getCfg(battleType)["isSpeedUpBan"] == 1;
}
int getSpeedUpLevel(int battleType, int state)
{
	// The list begins with state 2: that state reads entry 1, state 3 reads entry 2.
	return getCfg(battleType)["speedUpLevels"].at(state - 1).toInt();
}
bool checkIsNeedUseSkillHint(int battleType, int /*sectionID*/)
{
	return getCfg(battleType)["isSkillHint"] == 1;
}

} // namespace game::battleRead
