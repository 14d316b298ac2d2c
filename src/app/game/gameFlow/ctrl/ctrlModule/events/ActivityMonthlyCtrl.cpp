/*
 * Runs the themed months: the event's ID picks a theme, which names its entrance, main view and
 * announcement. Both the first list of events and each later change lead to announce(), which
 * queues the announcement view while the event is in its notice stage and the player hasn't seen
 * it. That it was seen is recorded in the settings through setTipSeen.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityMonthlyCtrl.h"

#include "app/common/helpers/settings.h"
#include "app/common/read/activityMonthlyRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/showWhenIdle.h"
#include "app/constdef/ActivityDef.h"
#include "app/constdef/ActivityMonthlyDef.h"
#include "app/constdef/SystemDef.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "app/game/mainBars/mainBtn.h"

namespace game {

const Controller<ActivityMonthlyCtrl> activityMonthlyCtrlEntry{"ActivityMonthlyCtrl", Stage::EARLY};

// The skin is a function, so it follows the month that is on when it is asked for.
const MainBtnWay monthlyButton{SystemDef::SystemID::MONTHLY_ACTIVITY, {.skin = [] {
								   auto &months = ctrl<ActivityMonthlyCtrl>();
								   return months.getEntranceNode(months.getCurActivityID());
							   }}};

bool ActivityMonthlyCtrl::isMine(const Activity &activity) const
{
	return gIsTopicMonthActivity(activity.activityType);
}

void ActivityMonthlyCtrl::onActivityChange(const Activity &activity, std::string_view syncType)
{
	// The popup check is asked for just when a themed month enters its notice stage; the sync
	// message and announce() follow on every change.
	bool isThemed = ActivityMonthlyDef::themes[activity.id].TaskType != 0;
	if (syncType == gSyncType::STAGE_CHANGE && isThemed && activity.isOpen(ActivityMonthlyDef::ActivityStage::NOTICE))
		send("MESSAGE_MAIN_POPUP_CHECK");
	send("MESSAGE_ACTIVITY_MONTHLY_SYNC", {{"activityID", activity.id}});
	announce(activity.id);
}

bool ActivityMonthlyCtrl::isAcitivtyLogicEnd(int activityID, int logicType) const
{
	Activity activity = getActivity(activityID);
	// Once the event is over, every logic type has ended; before that, its type and current stage
	// decide.
	return activity.isEnd() || activityTemplateRead::isLogicEnd(activity.activityType, activity.getStageCurrent(), logicType);
}

std::string ActivityMonthlyCtrl::getEntranceNode(int activityID) const
{
	return ActivityMonthlyDef::themes[activityID].entranceName;
}
std::string ActivityMonthlyCtrl::getTipView(int activityID) const
{
	return ActivityMonthlyDef::themes[activityID].tipViewName;
}

void ActivityMonthlyCtrl::openMainView(int activityID) const
{
	if (std::string view = ActivityMonthlyDef::themes[activityID].mainViewName; !view.empty())
		gUIMgr->show(view);
}

int ActivityMonthlyCtrl::getCurActivityID() const
{
	for (auto &[id, month] : activityList)
		if (!month.isEnd())
			return id;
	return 0;
}

std::string ActivityMonthlyCtrl::getMainView() const
{
	int month = getCurActivityID();
	// With no month on, the VAMPIRE theme's view stands in, so there is still a name to return.
	return ActivityMonthlyDef::themes[month ? month : int(ActivityMonthlyDef::TypeID::VAMPIRE)].mainViewName;
}

// --- the announcement

static std::string tipSetting(const Activity &month)
{
	// The number after Round is the time at which stage 1 begins, so the next run of the same
	// event gets a fresh key and is announced again. ID 12 starting at 1700 ends in
	// "activityID12Round1700-bool".
	return "Game:ActivityMonthlyCtrl:TipSeen_activityID" + std::to_string(month.id) + "Round" +
		   std::to_string(month.getTimestamp(1).value_or(0)) + "-bool";
}

void ActivityMonthlyCtrl::setTipSeen(int activityID)
{
	// An event that isn't known leaves no setting behind.
	if (Activity month = getActivity(activityID))
		ZadaDConfigSet(tipSetting(month), true, {.byUID = true});
}

bool ActivityMonthlyCtrl::isToBeAnnounced(int activityID) const
{
	Activity month = getActivity(activityID);
	return month.isOpen(ActivityMonthlyDef::ActivityStage::NOTICE) &&
		   !ZadaDConfigGet(tipSetting(month), {.byUID = true}).toBool();
}

void ActivityMonthlyCtrl::announce(int activityID)
{
	// The condition is asked twice: now, to queue nothing needless, and again in the callback,
	// because the stage may have passed or the tip been seen while it waited. The unlock is tested
	// only there. Nothing here marks the tip as seen; until setTipSeen is called, each further
	// change can queue it again.
	if (std::string view = getTipView(activityID); !view.empty() && isToBeAnnounced(activityID))
		showWhenIdle(*this, view, {}, [this, activityID] {
			return isToBeAnnounced(activityID) && ctrl<SystemUnlockCtrl>().isUnlock(SystemDef::SystemID::MONTHLY_ACTIVITY);
		});
}

void ActivityMonthlyCtrl::onInitActivityInfo(const std::vector<Activity> &months)
{
	for (const Activity &month : months)
		announce(month.id);
}

void ActivityMonthlyCtrl::requestOpenMonthBox(int activityID, int monthType)
{
	// Success and failure send the same message, so whoever waits for the answer goes on either
	// way but can't tell the outcome from it.
	request(
		"reqOpenMonthBox", Value::table({{"activityID", activityID}, {"monthType", monthType}}),
		[](const Value &content) {
			gameUtil::showIfAny(content["reward"]);
			send("MESSAGE_ACTIVITY_MONTHLY_OPEN_BOX");
		},
		[](int) { send("MESSAGE_ACTIVITY_MONTHLY_OPEN_BOX"); });
}

} // namespace game
