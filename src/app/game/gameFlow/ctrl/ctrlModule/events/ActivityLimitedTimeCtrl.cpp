/*
 * Holds each event's tasks and counts what waits for the player there. A sync push replaces all
 * tasks, while an update push and the answer to a claimed reward go through update(), which
 * changes single tasks in place. Every change is followed by a message that makes the hint count
 * again; the round the player has last looked at is kept in the settings.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityLimitedTimeCtrl.h"

#include "app/common/helpers/settings.h"
#include "app/constdef/OfferDef.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "server/ServerEnum.h"

namespace game {

const Controller<ActivityLimitedTimeCtrl> activityLimitedTimeCtrlEntry{"ActivityLimitedTimeCtrl", Stage::EARLY};

const Hint waits{gOfferHint::LIMITED_TIME,
				 [](const Value &activityID) { return ctrl<ActivityLimitedTimeCtrl>().getWaitingCount(activityID.toInt()); },
				 {"MESSAGE_LIMITED_DATA_UPDATE", "MESSAGE_LIMITED_COMPLETE_ANI", "MESSAGE_LIMITED_TIME_REDDOT"}};

// One setting per event, holding a round, so a new round counts as not looked at.
static std::string seenKey(int activityID)
{
	return "Game:LimitedTime:seen" + std::to_string(activityID) + "-integer";
}

bool ActivityLimitedTimeCtrl::isMine(const Activity &activity) const
{
	return activity.activityType == ActivityTypeEnum::LIMITED_TIME;
}

std::vector<ActivityLimitedTimeCtrl::Task> ActivityLimitedTimeCtrl::getAllTaskData(int activityID) const
{
	auto found = tasks_.find(activityID);
	return found == tasks_.end() ? std::vector<Task>() : found->second;
}

int ActivityLimitedTimeCtrl::getFirstActivityID() const
{
	for (auto &[id, activity] : activityList)
		if (!activity.isEnd())
			return id;
	return 0;
}

int ActivityLimitedTimeCtrl::getWaitingCount(int activityID) const
{
	int count = 0;
	// Goes over the events whose tasks have come, so an event without them adds nothing, not even
	// for being new. Two completed tasks in an open event that hasn't been looked at make 3.
	for (auto &[id, tasks] : tasks_) {
		Activity activity = getActivity(id);
		if ((activityID && id != activityID) || activity.isEnd())
			continue;
		for (const Task &task : tasks)
			count += task.state == QuestStateEnum::COMPLETE;
		count += activity.isOpen(OPEN) && ZadaDConfigGet(seenKey(id), {.byUID = true}) != activity.round;
	}
	return count;
}

void ActivityLimitedTimeCtrl::setCheckRedPoint(int activityID)
{
	Activity activity = getActivity(activityID);
	// A look before the event is open isn't recorded, so the dot still appears when it opens. A
	// second look in the same round writes and sends nothing.
	if (!activity.isOpen(OPEN) || ZadaDConfigGet(seenKey(activityID), {.byUID = true}) == activity.round)
		return;
	ZadaDConfigSet(seenKey(activityID), activity.round, {.byUID = true});
	send("MESSAGE_LIMITED_TIME_REDDOT");
}

// Changes only tasks that are already held; news of an unknown event or quest is dropped, not
// added.
void ActivityLimitedTimeCtrl::update(int activityID, const Task &news)
{
	if (auto held = tasks_.find(activityID); held != tasks_.end())
		for (Task &task : held->second)
			if (task.questID == news.questID)
				task = news;
}

void ActivityLimitedTimeCtrl::onMessageRegister()
{
	ActivityBaseCtrl::onMessageRegister();
	push("limitedTimeSync", [this](const Value &content) {
		tasks_.clear();
		for (const Value &told : content["activitys"].items())
			tasks_[told["activityID"].toInt()] = fromRecord<std::vector<Task>>(told["tasks"]);
		send("MESSAGE_LIMITED_DATA_UPDATE");
	});
	push("limitedTimeUpdate", [this](const Value &content) {
		for (const Value &told : content["activitys"].items())
			for (const Task &task : fromRecord<std::vector<Task>>(told["tasks"]))
				update(told["activityID"].toInt(), task);
		send("MESSAGE_LIMITED_DATA_UPDATE");
	});
}

void ActivityLimitedTimeCtrl::reqGetReward(int activityID, int questID)
{
	request(
		"limitedTimeReward", Value::table({{"activityID", activityID}, {"questID", questID}}),
		[this, activityID, questID](const Value &content) {
			// The task is replaced before the message goes out, so the hint's new count no longer
			// uses its old state. On failure the tasks stay as they are and listeners are merely
			// told to read them again.
			update(activityID, fromRecord<Task>(content["task"]));
			send("MESSAGE_LIMITED_COMPLETE_ANI", {{"questID", questID}});
			gameUtil::commonShowReward({.rewards = content["reward"]});
		},
		[](int) { send("MESSAGE_LIMITED_DATA_UPDATE"); });
}

void ActivityLimitedTimeCtrl::resetData(bool backToLogin)
{
	ActivityBaseCtrl::resetData(backToLogin);
	tasks_.clear();
}

} // namespace game
