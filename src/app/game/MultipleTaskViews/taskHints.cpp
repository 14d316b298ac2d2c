/*
 * Counts what can be collected in the task hub, for its red dots. One hint answers for a single
 * tab, the other adds up the tabs for the hub as a whole; both ask waitingAt and share one list of
 * messages.
 */
#include "app/game/MultipleTaskViews/MultipleTaskConfig.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/MissionChapterCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/tasks/AchievementCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/tasks/BountyChestCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/tasks/CycleQuestCtrl.h"

namespace game {

namespace {

// What waits in the task hub: at its tabs, and all of it at the door.
int waitingAt(int tab)
{
	// The numbers are those of TabHint, not of TaskTag: 1 is the daily tasks here, but the chapter
	// there. An unknown number counts as nothing waiting.
	switch (tab) {
	case MultipleTaskConfig::TabHint::DAILYTASK: return ctrl<CycleQuestCtrl>().getCompleteCount();
	case MultipleTaskConfig::TabHint::CHAPTER_MISSION: return ctrl<MissionChapterCtrl>().getWaitingCount();
	case MultipleTaskConfig::TabHint::BOUNTYCHEST: return ctrl<BountyChestCtrl>().getCompleteCount();
	case MultipleTaskConfig::TabHint::ACHIEVEMENT: return ctrl<AchievementCtrl>().getCompleteCount();
	default: return 0;
	}
}

// This must stay above the two hints: objects in one file are built in the order in which they are
// defined, and both hints take the list when they are built.
const std::vector<const char *> changes{"MESSAGE_TASK_SYNC",
										"MESSAGE_TASK_DAILT_RECEIVE",
										"MESSAGE_TASK_DAILT_ALL_RECEIVE",
										"MESSAGE_TASK_ALL_ACTIVE_AWARDS",
										"MESSAGE_BOUNTYCHEST_DATA",
										"MESSAGE_BOUNTYCHEST_DATAUPDATE",
										"MESSAGE_TASK_ACHIEVEMENT_SYNC",
										"MESSAGE_TASK_ACHIEVEMENT_UPDATE",
										"MESSAGE_TASK_ACHIEVEMENT_RECEIVE",
										"MESSAGE_MAINCHAPTERMISSION_SYNC",
										"MESSAGE_MAINCHAPTERMISSION_TASK_UPDATE",
										"MESSAGE_MAINCHAPTERMISSION_GETAWARD",
										"MESSAGE_MAINCHAPTERMISSION_CHAPTER_REWARD",
										"MESSAGE_MAINCHAPTERMISSION_NEXT_CHAPTER"};
const Hint tab{gHintType::TASK_TAB, [](const Value &which) { return waitingAt(which.toInt()); }, changes};
const Hint hub{gHintType::TASK,
			   [](const Value &) {
				   int all = 0;
				   // Two daily tasks and one achievement give 3. A new member of TabHint joins the
				   // sum by itself, but adds 0 until waitingAt has a case for it.
				   for (const auto &one : engine::membersOf<MultipleTaskConfig::TabHint>())
					   all += waitingAt(one.value);
				   return all;
			   },
			   changes};

} // namespace

} // namespace game
