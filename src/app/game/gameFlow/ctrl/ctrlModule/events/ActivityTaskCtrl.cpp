/*
 * Keeps the quests of each themed month by activity ID and answers for their progress, state and
 * box keys. Server pushes fill the map and replace single quests, a claimed reward moves a chain
 * on, and each of these ends in a message, sent after the map has changed so that listeners read
 * the new state. The getters hand out copies, so callers can't alter the map. Key counts also need
 * the board and bag controllers.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityTaskCtrl.h"

#include "app/common/ItemInfo.h"
#include "app/common/read/activityMonthlyRead.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/ActivityMonthlyDef.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityBoardCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/PlayerBagCtrl.h"
#include "server/TaskEnum.h"

#include <algorithm>

namespace game {

const Controller<ActivityTaskCtrl> activityTaskCtrlEntry{"ActivityTaskCtrl", Stage::EARLY};

// Overwrites the quest with the same ID in place, keeping the order of the list; a quest that
// isn't in the list is dropped, not appended.
static void update(std::vector<ActivityTaskCtrl::Quest> &quests, const ActivityTaskCtrl::Quest &news)
{
	for (auto &quest : quests)
		if (quest.questID == news.questID)
			quest = news;
}

void ActivityTaskCtrl::onMessageRegister()
{
	// Replaces the whole quest list of each activity in the push; activities it doesn't name keep
	// what they had.
	push("activityTaskDataSync", [this](const Value &content) {
		for (const Value &one : content["activityData"].items())
			quests_[one["activityID"].toInt()] = engine::fromRecord<std::vector<Quest>>(one["questData"]);
		send("MESSAGE_ACTIVITY_MONTHLY_TASK_SYNC");
	});
	push("updateActivityQuestData", [this](const Value &content) {
		auto quest = engine::fromRecord<Quest>(content["questData"]);
		// An update for an activity that was never synced must not create an entry, hence find and
		// not the index operator. The message goes out regardless.
		if (auto held = quests_.find(content["activityID"].toInt()); held != quests_.end())
			update(held->second, quest);
		send("MESSAGE_ACTIVITY_MONTHLY_TASK_UPDATE", {{"questID", quest.questID}});
	});
}

// --- asking

std::vector<ActivityTaskCtrl::Quest> ActivityTaskCtrl::getTaskActivityData(int activityID) const
{
	auto found = quests_.find(activityID);
	return found == quests_.end() ? std::vector<Quest>() : found->second;
}

std::optional<ActivityTaskCtrl::Quest> ActivityTaskCtrl::getTaskQuestData(int activityID, int questID) const
{
	for (const Quest &quest : getTaskActivityData(activityID))
		if (quest.questID == questID)
			return quest;
	return {};
}

int64_t ActivityTaskCtrl::getTaskProgress(int activityID, int questID) const
{
	// An unknown quest reads as a default Quest, so its progress is 0, just as its state is 0
	// below; use getTaskQuestData to tell the difference.
	return getTaskQuestData(activityID, questID).value_or(Quest()).progress;
}
int ActivityTaskCtrl::getTaskState(int activityID, int questID) const
{
	return getTaskQuestData(activityID, questID).value_or(Quest()).state;
}

bool ActivityTaskCtrl::hasTaskComplete(int activityID) const
{
	auto quests = getTaskActivityData(activityID);
	return std::any_of(quests.begin(), quests.end(), [](const Quest &quest) { return quest.state == QuestStateEnum::COMPLETE; });
}

bool ActivityTaskCtrl::hasTaskTabComplete(int activityID, int label) const
{
	auto quests = getTaskActivityData(activityID);
	return std::any_of(quests.begin(), quests.end(), [label](const Quest &quest) {
		// The state is tested first, so the config row is looked up for completed quests only.
		return quest.state == QuestStateEnum::COMPLETE && activityMonthlyRead::getMonthTaskInfo(quest.questID)["label"] == label;
	});
}

Value ActivityTaskCtrl::getBoxKeyNum(int activityID) const
{
	enum BoxType { BY_TASKS = 1, BY_BOARD };
	// The theme's task type decides where the keys come from: from the tasks, with the count in
	// the task type's row, or from the board, with the count in the board's row. Any other box
	// type, or a month without a board ID, gives an empty Value.
	int taskType = ActivityMonthlyDef::themes[activityID].TaskType, boxType = activityMonthlyRead::getMonthTaskBoxType(taskType);
	int boardID = ctrl<ActivityBoardCtrl>().getBoardID(activityID);
	if (boxType == BY_TASKS)
		return activityMonthlyRead::getKeyNum(taskType);
	return boxType == BY_BOARD && boardID ? activityBoardRead::getKeyNum(boardID) : Value();
}

bool ActivityTaskCtrl::isBoxComplete(int activityID) const
{
	Value keys = getBoxKeyNum(activityID);
	// Positions count from 1: the second entry is the key item, the third the count needed. With
	// an entry of {type, 5001, 10} the box is complete once the bag holds 10 of item 5001. An
	// empty Value stops here, so a box without keys is never complete.
	return keys && ctrl<PlayerBagCtrl>().getItemNum(keys.at(2).toWhole()) >= keys.at(3).toWhole();
}

// --- claiming

void ActivityTaskCtrl::requestGetActivityTaskReward(int activityID, int questID)
{
	request("reqGetActivityTaskReward", Value::table({{"activityID", activityID}, {"questID", questID}}),
			[this](const Value &content) { takeReward(content); });
}

// The answer brings the next task of the chain; after the last one, that itself.
void ActivityTaskCtrl::takeReward(const Value &content)
{
	// The reward is shown before the early return below, so the player sees it even when there is
	// no quest data to store.
	ZadaDShowCustomMsgTip(resItemFactory::thingsOf(content["reward"]));
	const Value &told = content["activityData"]["questData"].at(1);
	auto held = quests_.find(content["activityData"]["activityID"].toInt());
	if (!told || held == quests_.end())
		return;
	auto quest = engine::fromRecord<Quest>(told);
	int claimed = quest.questID;
	// Whether the quest is already held tells the two cases apart. Claiming 101 that leads to 102
	// brings 102, which isn't held: its predecessor 101 is marked REWARDED and 102 is appended. At
	// the end of the chain 101 itself comes back, is held, and is just replaced.
	if (getTaskQuestData(held->first, quest.questID)) {
		update(held->second, quest);
	} else {
		claimed = activityMonthlyRead::getMonthPreQuestID(quest.questID);
		for (Quest &former : held->second)
			if (former.questID == claimed)
				former.state = QuestStateEnum::REWARDED;
		held->second.push_back(quest);
	}
	// Names the quest that was claimed, not the one that follows it.
	send("MESSAGE_ACTIVITY_MONTHLY_TASK_REWARD", {{"questID", claimed}});
}

} // namespace game
