#include "app/common/read/bountyChestRead.h"

#include "app/common/ConfigManager.h"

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
int getGuarantees()
{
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

} // namespace game::bountyChestRead
