/*
 * Takes the server's calendar into activities_ and works out the stages, days and ends of its
 * events against the server's time. A full sync replaces the list, and a change stores or erases
 * one event; both then send the message on which other controllers rebuild their own lists. The
 * methods of Activity and the two free functions need only the event itself and the clock.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityCenterCtrl.h"

#include "app/constdef/ActivityDef.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "engine/files/Json.h"
#include "server/ActivityEnum.h"

#include <algorithm>

namespace game {

const Controller<ActivityCenterCtrl> activityCenterCtrlEntry{"ActivityCenterCtrl", Stage::EARLY};

namespace {

// On the wire the two free records are JSON texts.
Activity read(const Value &record)
{
	auto activity = engine::fromRecord<Activity>(record);
	// A part that isn't text becomes an empty Value.
	for (Value *part : {&activity.parameter, &activity.data})
		*part = part->isText() ? engine::Json::decode(part->text()).value : Value();
	return activity;
}

} // namespace

bool Activity::isEnd() const
{
	// Over means past the last stage or at the end time, whichever comes first. With 3 timestamps
	// stage 4 is over, even if endTimestamp is still ahead. An empty Activity is over because its
	// endTimestamp is 0.
	return stageCurrent > static_cast<int>(stageTimestamp.size()) || endTimestamp <= ctrl<TimeCtrl>().getServerTime();
}

std::optional<int64_t> Activity::getTimestamp(int stage) const
{
	if (stage < 1 || stage > static_cast<int>(stageTimestamp.size()))
		return {};
	return stageTimestamp[static_cast<size_t>(stage) - 1];
}

int64_t Activity::getNextTimestamp() const
{
	// The last stage has no successor, so it runs to endTimestamp.
	return getTimestamp(stageCurrent + 1).value_or(endTimestamp);
}

int Activity::getPassDay(int stage) const
{
	constexpr int64_t day = 86400;
	// A stage that doesn't exist is put one second ahead, which makes its day 0.
	int64_t now = ctrl<TimeCtrl>().getServerTime(), begin = getTimestamp(stage).value_or(now + 1);
	// Days change at multiples of 86400 server seconds, not 24 hours after the beginning. A stage
	// that begins at 86300 is on day 2 at 86500: 1 - 0 + 1.
	return begin > now ? 0 : static_cast<int>(now / day - begin / day) + 1;
}

std::optional<int64_t> getBeginOfAnnounced(const Activity &activity)
{
	constexpr int atOnce[] = {ActivityTypeEnum::GROUP_PK, ActivityTypeEnum::RECRUIT_UP}; // their first stage is something to do
	bool isAnnounced = activity.stageCurrent == 1 && !std::ranges::count(atOnce, activity.activityType);
	return isAnnounced ? activity.getTimestamp(2) : std::nullopt;
}

bool isFoughtOut(const Activity &activity)
{
	constexpr int fought[] = {ActivityTypeEnum::ADVENTURE, ActivityTypeEnum::CHALLENGE, ActivityTypeEnum::MYTH_BOSS}, open = 2;
	if (activity.activityType == ActivityTypeEnum::GROUP_PK) // groups are made in the stages before
		return activity.stageCurrent > gActivityGroupState::FIGHT;
	// Types that aren't named here are never fought out, whatever their stage.
	return std::ranges::count(fought, activity.activityType) && activity.stageCurrent > open;
}

Activity ActivityCenterCtrl::getActivity(int id) const
{
	auto found = activities_.find(id);
	return found == activities_.end() ? Activity() : found->second;
}

Activity ActivityCenterCtrl::getTimed(int id) const
{
	Activity timed = getActivity(id);
	if (timed.activityType != ActivityTypeEnum::CHAPTER || !getBeginOfAnnounced(timed))
		return timed;
	// The first open dungeon always replaces the announced one; after that only an earlier end
	// wins. With open ones that end at 500 and 300, the one of 300 is returned. If none is open,
	// the announced one stays.
	for (auto &[other, activity] : activities_) // the first that closes
		if (activity.activityType == ActivityTypeEnum::CHAPTER && !activity.isEnd() && !getBeginOfAnnounced(activity) &&
			(getBeginOfAnnounced(timed) || activity.endTimestamp < timed.endTimestamp))
			timed = activity;
	return timed;
}

Activity ActivityCenterCtrl::getActivityByType(int type) const
{
	for (auto &[id, activity] : activities_)
		if (activity.activityType == type)
			return activity;
	return {};
}

void ActivityCenterCtrl::onMessageRegister()
{
	// Events are stored as told, without a check of isEnd() as in activityChange.
	push("activitySync", [this](const Value &content) {
		activities_.clear();
		for (const Value &record : content["activitys"].items())
			activities_[record["id"].toInt()] = read(record);
		send("MESSAGE_ACTIVITY_CENTER_INIT_SYNC");
	});
	push("activityChange", [this](const Value &content) {
		Activity activity = read(content["activity"]);
		if (activity.isEnd())
			activities_.erase(activity.id);
		else
			activities_[activity.id] = activity;
		// parameter and data travel decoded here, so a receiver needs a plain fromRecord and must
		// not decode them again.
		send("MESSAGE_ACTIVITY_CENTER_SYNC", {{"activity", engine::toRecord(activity)}, {"syncType", content["syncType"]}});
	});
}

} // namespace game
