/*
 * Keeps, for a derived controller, the part of the center's events that its isMine accepts. The
 * full sync rebuilds activityList from the center, and a single change stores or erases one entry.
 * Each path finishes with the list before it calls its hook.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityBaseCtrl.h"

namespace game {

Activity ActivityBaseCtrl::getActivity(int id) const
{
	auto found = activityList.find(id);
	return found == activityList.end() ? Activity() : found->second;
}

Activity ActivityBaseCtrl::getActivityByType(int type) const
{
	for (auto &[id, activity] : activityList)
		if (activity.activityType == type)
			return activity;
	return {};
}

void ActivityBaseCtrl::onMessageRegister()
{
	listen("MESSAGE_ACTIVITY_CENTER_INIT_SYNC", [this](const Value &) {
		activityList.clear();
		std::vector<Activity> mine;
		for (auto &[id, activity] : ctrl<ActivityCenterCtrl>().getActivityList())
			if (isMine(activity)) {
				addActivity(activity);
				mine.push_back(activity);
			}
		onInitActivityInfo(mine);
	});
	listen("MESSAGE_ACTIVITY_CENTER_SYNC", [this](const Value &message) {
		auto activity = engine::fromRecord<Activity>(message["activity"]);
		if (!isMine(activity))
			return;
		// The hook below gets an ended event too, when it is already gone from the list.
		if (activity.isEnd())
			removeActivity(activity.id);
		else
			addActivity(activity);
		onActivityChange(activity, message["syncType"].toText());
	});
}

} // namespace game
