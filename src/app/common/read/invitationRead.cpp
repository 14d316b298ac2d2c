/*
 * Reads the tables of invitations and works out a task's place in its group by comparing targets,
 * as no place is stored.
 */
#include "app/common/read/invitationRead.h"

#include "app/common/ConfigManager.h"

namespace game::invitationRead {

Value getBaseCfg()
{
	return gConfig->getServerConfig("invitation_base", 1, true);
}
Value getTaskCfg(int questID)
{
	return gConfig->getServerConfig("invitation_task", questID, true);
}
Value getTaskTypeCfg(int group)
{
	return gConfig->getServerConfig("invitation_group", group, true);
}
int getGroupID(int questID)
{
	return getTaskCfg(questID)["group"].toInt();
}

// Counts a group's tasks whose target is not above the given one. With targets 1, 3 and 5, the
// task with 3 is the second, wherever its row stands. Tasks with equal targets would share a
// place.
static int countTasks(int group, int64_t highest)
{
	int count = 0;
	for (const Value &row : gConfig->getServerTable("invitation_task").items())
		count += row["group"] == group && row["target"].toWhole() <= highest;
	return count;
}

int getMaxTaskNum(int group)
{
	// The greatest possible bound lets every target through.
	return countTasks(group, std::numeric_limits<int64_t>::max());
}
int getTaskIndex(int group, int taskID)
{
	return countTasks(group, getTaskCfg(taskID)["target"].toWhole());
}

} // namespace game::invitationRead
