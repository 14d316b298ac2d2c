/*
 * Answers what the months' screens ask in common: which month a screen name belongs to, what its
 * row says and whether it is running. The same file registers the months' red dots, whose counts
 * are worked out afresh from the task and activity controllers and depend on isRunning, so a month
 * that is over adds nothing to them.
 */
#include "app/game/months/months.h"

#include "app/common/read/activityMonthlyRead.h"
#include "app/constdef/ActivityMonthlyDef.h"
#include "app/constdef/OfferDef.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityMonthlyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityTaskCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "server/TaskEnum.h"

namespace game::months {

int themeOf(std::string_view viewName)
{
	for (auto &[activityID, theme] : ActivityMonthlyDef::themes)
		if (viewName == theme.mainViewName || viewName == theme.tipViewName)
			return activityID;
	return 0;
}

Value rowOf(int activityID)
{
	return activityMonthlyRead::getMonth(ActivityMonthlyDef::themes[activityID].TaskType);
}

bool isRunning(int activityID)
{
	Activity month = ctrl<ActivityMonthlyCtrl>().getActivity(activityID);
	return !month.isEnd() && month.getStageCurrent() >= ActivityMonthlyDef::ActivityStage::BEGIN;
}

// This must stay above the hints: globals of one file are initialised in order, and both hints are
// built from this list.
const std::vector<const char *> changes{"MESSAGE_ACTIVITY_MONTHLY_TASK_SYNC",   "MESSAGE_ACTIVITY_MONTHLY_TASK_UPDATE",
										"MESSAGE_ACTIVITY_MONTHLY_TASK_REWARD", "MESSAGE_ACTIVITY_MONTHLY_OPEN_BOX",
										"MESSAGE_ACTIVITY_MONTHLY_SYNC",        "MESSAGE_SERVER_ITEM_NUM_CHANGE"};

namespace {

const Hint tasks{Dot::TASKS,
				 [](const Value &tab) {
					 int count = 0;
					 // Without a tab the finished quests of all running months count, those of the
					 // presents included. With tab 2, a finished quest labelled 9 is passed over.
					 for (const auto &[activityID, quests] : ctrl<ActivityTaskCtrl>().getAllTaskActivityData())
						 for (const auto &quest : quests)
							 count += quest.state == QuestStateEnum::COMPLETE && isRunning(activityID) &&
									  (!tab || activityMonthlyRead::getMonthTaskInfo(quest.questID)["label"] == tab);
					 return count;
				 },
				 changes};
const Hint chest{Dot::CHEST,
				 [](const Value &) {
					 int month = ctrl<ActivityMonthlyCtrl>().getCurActivityID();
					 // The chest counts as 1 or 0, however much it holds.
					 return int(isRunning(month) && ctrl<ActivityTaskCtrl>().isBoxComplete(month));
				 },
				 changes};
const HintSum all{gOfferHint::THEMED_MONTH, [] { return std::vector<int>{Dot::TASKS, Dot::CHEST}; }};

} // namespace

} // namespace game::months
