#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityMonthlyCtrl.h"

#include "app/common/read/activityMonthlyRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/ActivityDef.h"
#include "app/constdef/ActivityMonthlyDef.h"
#include "app/game/commonView/reward/gameUtil.h"

namespace game {

const Controller<ActivityMonthlyCtrl> entry{"ActivityMonthlyCtrl", Stage::EARLY};

bool ActivityMonthlyCtrl::isMine(const Activity &activity) const
{
	return gIsTopicMonthActivity(activity.activityType);
}

void ActivityMonthlyCtrl::onActivityChange(const Activity &activity, std::string_view syncType)
{
	bool isThemed = ActivityMonthlyDef::themes[activity.id].TaskType != 0;
	if (syncType == gSyncType::STAGE_CHANGE && isThemed && activity.isOpen(ActivityMonthlyDef::ActivityStage::NOTICE))
		send("MESSAGE_MAIN_POPUP_CHECK");
	send("MESSAGE_ACTIVITY_MONTHLY_SYNC", {{"activityID", activity.id}});
}

bool ActivityMonthlyCtrl::isAcitivtyLogicEnd(int activityID, int logicType) const
{
	Activity activity = getActivity(activityID);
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

void ActivityMonthlyCtrl::requestOpenMonthBox(int activityID, int monthType)
{
	request(
		"reqOpenMonthBox", Value::table({{"activityID", activityID}, {"monthType", monthType}}),
		[](const Value &content) {
			if (!content["reward"].empty())
				gameUtil::commonShowReward({.rewards = content["reward"]});
			send("MESSAGE_ACTIVITY_MONTHLY_OPEN_BOX");
		},
		[](int) { send("MESSAGE_ACTIVITY_MONTHLY_OPEN_BOX"); });
}

} // namespace game
