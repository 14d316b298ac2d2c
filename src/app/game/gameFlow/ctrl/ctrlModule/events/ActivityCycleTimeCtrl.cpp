/*
 * Keeps the chest groups that the server pushes and works out from them what can be opened:
 * whether the points cover the price, whether a counted chest is due, and how many openings to
 * offer at once. Points aren't held here but read as a resource named in the group's
 * configuration. Both kinds of opening go through open(), which writes the server's new counts
 * into groups_ before it sends the message that makes the hints count again.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityCycleTimeCtrl.h"

#include "app/common/helpers/TimeTools.h"
#include "app/common/helpers/settings.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/read/offersRead.h"
#include "app/constdef/OfferDef.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "server/ServerEnum.h"

namespace game {

const Controller<ActivityCycleTimeCtrl> activityCycleTimeCtrlEntry{"ActivityCycleTimeCtrl", Stage::EARLY};

constexpr const char *seenCycleDay = "Game:CycleTime:seenDay-integer";

// What makes the three hints below count again; a new message that alters points, counts or the
// seen day belongs here, or the dots go stale. It has to stand above the hints, as constants of
// one file are built in order and they use it while being built.
const std::vector<const char *> changes{"MESSAGE_ACTIVITY_CYCLE_DATA_SYNC", "MESSAGE_ACTIVITY_CYCLE_EVENT_NORMAL",
										"MESSAGE_ACTIVITY_CYCLE_EVENT_COUNT", "MESSAGE_ACTIVITY_CYCLE_EVENT_CHECK",
										"MESSAGE_RESOURCE_CHANGE_SYNC"}; // points are resources
const Hint once{gHintType::CYCLE_OPEN_ONCE,
				[](const Value &groupID) {
					// The price must be above 0, since a price that reads as 0 would be covered by
					// having no points at all.
					auto &event = ctrl<ActivityCycleTimeCtrl>();
					int64_t price = event.getPrice(groupID.toInt());
					return int(price > 0 && event.getPoints(groupID.toInt()) >= price);
				},
				changes};
const Hint more{gHintType::CYCLE_OPEN_MORE,
				[](const Value &groupID) {
					auto &event = ctrl<ActivityCycleTimeCtrl>();
					// The dot goes by the number the second button really offers: at price 20 and
					// ten openings it needs 200 points.
					int64_t price = event.getPrice(groupID.toInt()) * event.getMoreOpenTimes(groupID.toInt());
					return int(price > 0 && event.getPoints(groupID.toInt()) >= price);
				},
				changes};
const Hint door{gOfferHint::CYCLE_TIME, [](const Value &) { return ctrl<ActivityCycleTimeCtrl>().getWaitingCount(); }, changes};

// At price 100 and 7 to go, 700 points give 7 and 699 give 10; with 60 to go it is 10 however many
// points there are. With rest 0, 20000 points give 50 and 19999 give 10. The result isn't a
// promise that the points cover it, so callers compare the cost themselves.
int cycleMoreOpenTimes(int rest, int64_t price, int64_t points)
{
	constexpr int usual = 10, many = 50;
	constexpr int64_t rich = 20000;
	if (rest <= 0)
		return points >= rich ? many : usual;
	return rest <= many && rest * price <= points ? rest : usual;
}

bool ActivityCycleTimeCtrl::isMine(const Activity &activity) const
{
	return activity.activityType == ActivityTypeEnum::CYCLE_TIME;
}

int ActivityCycleTimeCtrl::getFirstCycleEventGroupID() const
{
	return groups_.empty() ? 0 : groups_.front().groupID;
}

std::optional<ActivityCycleTimeCtrl::Group> ActivityCycleTimeCtrl::getCycleEventData(int groupID) const
{
	for (const Group &group : groups_)
		if (group.groupID == groupID)
			return group;
	return {};
}
std::vector<ActivityCycleTimeCtrl::Group::Event> ActivityCycleTimeCtrl::getEventDataList(int groupID) const
{
	return getCycleEventData(groupID).value_or(Group()).events;
}
int ActivityCycleTimeCtrl::getCountChestIndex(int groupID) const
{
	// An unknown group is answered by a default Group, so its index is 1 here, while its count is
	// 0 and its event list empty.
	return getCycleEventData(groupID).value_or(Group()).countIndex;
}
int ActivityCycleTimeCtrl::getOpenChestCount(int groupID) const
{
	return getCycleEventData(groupID).value_or(Group()).openCount;
}

bool ActivityCycleTimeCtrl::isCountChestDue(int groupID) const
{
	// A needed total of 0 means that there is no such chest; without that test it would be due at
	// any count. If 30 are needed, 29 openings aren't enough and 30 are.
	int due = activityCycleTimeRead::getOpenTime(groupID, getCountChestIndex(groupID));
	return due && due <= getOpenChestCount(groupID);
}

ActivityCycleTimeCtrl::StageTimes ActivityCycleTimeCtrl::getStageTimes(int groupID) const
{
	Activity on = getActivity(activityCycleTimeRead::getCycleTimeCfg(groupID)["activityID"].toInt());
	// Without a time for stage 3, deeds count until the event ends.
	return {on.getTimestamp(2).value_or(0), on.getTimestamp(3).value_or(on.endTimestamp), on.endTimestamp};
}

int64_t ActivityCycleTimeCtrl::getPoints(int groupID) const
{
	return ResourceHelper::GetResourceValue(ItemInfo::from(activityCycleTimeRead::getCycleTimeCfg(groupID)["keyNum"]));
}
int64_t ActivityCycleTimeCtrl::getPrice(int groupID) const
{
	// The same entry names the resource for getPoints and holds the amount for one opening.
	const Value key = activityCycleTimeRead::getCycleTimeCfg(groupID)["keyNum"];
	return key.at(3).toWhole();
}
int ActivityCycleTimeCtrl::getMoreOpenTimes(int groupID) const
{
	int due = activityCycleTimeRead::getOpenTime(groupID, getCountChestIndex(groupID));
	// Needed 30 and opened 12 leaves 18. With no further chest the difference would be negative,
	// so it is held at 0, which cycleMoreOpenTimes takes as nothing to go.
	return cycleMoreOpenTimes(std::max(0, due - getOpenChestCount(groupID)), getPrice(groupID), getPoints(groupID));
}

void ActivityCycleTimeCtrl::setBannerCheckTime()
{
	// The day is stored, not a flag, so the mark lapses by itself tomorrow.
	ZadaDConfigSet(seenCycleDay, TimeTools::today(), {.byUID = true});
	send("MESSAGE_ACTIVITY_CYCLE_EVENT_CHECK");
}

int ActivityCycleTimeCtrl::getWaitingCount() const
{
	bool isSeen = ZadaDConfigGet(seenCycleDay, {.byUID = true}) == TimeTools::today();
	int count = 0;
	// Each group adds 1 at most. A due chest counts even after today's look; points that cover an
	// opening count only before it.
	for (const Group &group : groups_)
		count += isCountChestDue(group.groupID) || (!isSeen && getPoints(group.groupID) >= getPrice(group.groupID));
	return count;
}

void ActivityCycleTimeCtrl::onMessageRegister()
{
	ActivityBaseCtrl::onMessageRegister();
	push("cycleTimeSync", [this](const Value &content) {
		groups_ = fromRecord<std::vector<Group>>(content["groups"]);
		send("MESSAGE_ACTIVITY_CYCLE_DATA_SYNC");
	});
}

void ActivityCycleTimeCtrl::open(int groupID, int times, const char *opened)
{
	request(
		"cycleTimeOpen", Value::table({{"groupID", groupID}, {"times", times}}),
		[this, groupID, opened](const Value &content) {
			// The group is searched again by ID, since a push may have replaced groups_ while the
			// request was under way. If it is gone, the reward is still announced.
			for (Group &group : groups_)
				if (group.groupID == groupID) {
					group.openCount = content["openCount"].toInt();
					group.countIndex = content["countIndex"].toInt();
				}
			send(opened, {{"reward", content["reward"]}});
		},
		[](int) { send("MESSAGE_ACTIVITY_CYCLE_EVENT_FAIL"); });
}

void ActivityCycleTimeCtrl::resetData(bool backToLogin)
{
	ActivityBaseCtrl::resetData(backToLogin);
	groups_.clear();
}

} // namespace game
