/*
 * Reads the rows of tasks, achievements, missions and activity boxes. Most lookups fetch a row by
 * its id; the place of a mission in its story is worked out by following the links between rows.
 */
#include "app/common/read/taskRead.h"

#include "app/common/ConfigManager.h"
#include "app/common/localized/i18n.h"

#include <algorithm>

namespace game::taskRead {

Value get(int taskID)
{
	return gConfig->getServerConfig("task", taskID, true);
}
int64_t getAim(int taskID)
{
	// An aim that is missing or 0 counts as 1.
	return std::max<int64_t>(1, get(taskID)["aimParam"].toWhole());
}
Value getDesc(int taskID)
{
	return i18nt(get(taskID)["text"], {{"num", getAim(taskID)}});
}
Value getDailyTask(int questID)
{
	return gConfig->getServerConfig("daily_task", questID, true);
}

} // namespace game::taskRead

namespace game::achievementRead {

Value get(int achievementID)
{
	return gConfig->getServerConfig("achievement", achievementID, true);
}

} // namespace game::achievementRead

namespace game::missionRead {

Value getChapter(int index)
{
	return gConfig->getServerConfig("mission_chapter", index, true);
}
Value getMission(int questID)
{
	return gConfig->getServerConfig("mission", questID, true);
}

static int getBefore(int questID)
{
	// Rows link only forward, so the one before is found by searching the table for whoever names
	// this one as next; 0 ends the walk back.
	for (auto [id, row] : gConfig->getServerTable("mission").entries())
		if (row["next"] == questID)
			return id.toInt();
	return 0;
}

Part getPart(int questID)
{
	Part part;
	// For B in A, B, C the way back makes it 2 of 2, and the way forward then 2 of 3. Both walks
	// need a chain that ends.
	for (int at = questID; (at = getBefore(at)); part.count++)
		part.number++;
	for (int at = questID; (at = getMission(at)["next"].toInt());)
		part.count++;
	return part;
}

} // namespace game::missionRead

namespace game::activeTaskRead {

std::vector<int> getActiveIDs()
{
	std::vector<int> ids;
	for (auto [id, row] : gConfig->getServerTable("active_task").entries())
		ids.push_back(id.toInt());
	std::sort(ids.begin(), ids.end(), [](int a, int b) { return getTargetActive(a) < getTargetActive(b); });
	return ids;
}
int getTargetActive(int activeID)
{
	return gConfig->getServerConfig("active_task", activeID, true)["targetActive"].toInt();
}
Value getReward(int activeID)
{
	return gConfig->getServerConfig("active_task", activeID, true)["reward"];
}

} // namespace game::activeTaskRead
