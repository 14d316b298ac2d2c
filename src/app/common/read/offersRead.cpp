/*
 * Reads the tables behind several kinds of offers: activity cards, limited-time tasks, cycle
 * events with their chests, and the first charge. Most calls fetch one row by id and hand out a
 * field of it. The chest functions build on each other: openTimes holds running totals, from which
 * the distance between neighbouring chests is worked out.
 */
#include "app/common/read/offersRead.h"

#include "app/common/ConfigManager.h"

#include <algorithm>

namespace game {

namespace activityCenterRead {

Value getCfgs()
{
	return gConfig->getServerTable("activity_center");
}
Value getCfgByID(int activityID)
{
	return gConfig->getServerConfig("activity_center", activityID, true);
}
int getSource(int activityID)
{
	return getCfgByID(activityID)["Source"].toInt();
}

} // namespace activityCenterRead

namespace activityLimitedTimeRead {

static Value rowOf(int activityID)
{
	return gConfig->getServerConfig("limited_time", activityID, true);
}
Value getEventCfg(int questID)
{
	return gConfig->getServerConfig("limited_time_task", questID, true);
}
Value getActivityGiftID(int activityID)
{
	return rowOf(activityID)["giftID"];
}
Value getActivityGiftName(int activityID)
{
	return rowOf(activityID)["giftName"];
}
Value getTitlePos(int activityID)
{
	return rowOf(activityID)["titlePos"];
}
Value getTimePos(int activityID)
{
	return rowOf(activityID)["timePos"];
}

} // namespace activityLimitedTimeRead

namespace activityCycleTimeRead {

Value getCycleTimeCfg(int groupID)
{
	return gConfig->getServerConfig("cycle_time", groupID, true);
}
Value getTimeEventCfgByID(int eventID)
{
	return gConfig->getServerConfig("cycle_event", eventID, true);
}
int getMaxOpenIndex(int groupID)
{
	return int(getCycleTimeCfg(groupID)["chests"].size());
}

int getOpenTime(int groupID, int index)
{
	const Value chests = getCycleTimeCfg(groupID)["chests"];
	return chests.at(index)["openTimes"].toInt();
}
// The first chest has none before it and gets 0. The position is held at the last chest: with
// three chests, index 6 gives the total of chest 3.
int getPreOpenTime(int groupID, int index)
{
	return index > 1 ? getOpenTime(groupID, std::min(index - 1, getMaxOpenIndex(groupID))) : 0;
}
// With totals of 10, 30 and 60, index 1 gives 10 and index 2 gives 30 - 10 = 20.
int getShowOpenTimes(int groupID, int index)
{
	return getOpenTime(groupID, index) - getPreOpenTime(groupID, index);
}

// An index above the number of chests falls back to the last one. Of the chest's reward list only
// the first entry is returned.
Value getTimesReward(int groupID, int index)
{
	const Value chests = getCycleTimeCfg(groupID)["chests"];
	return chests.at(std::min(index, int(chests.size())))["reward"].at(1);
}

} // namespace activityCycleTimeRead

namespace FirstChargeRead {

Value getCfg()
{
	return gConfig->getServerConfig("first_charge", 1, true);
}
int getJump()
{
	return getCfg()["jump"].toInt();
}

} // namespace FirstChargeRead

} // namespace game
