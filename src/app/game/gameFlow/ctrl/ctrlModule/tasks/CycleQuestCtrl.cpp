/*
 * Holds the day's tasks, the activity total and the boxes already taken, all as the server tells
 * them. Syncs replace everything, updates merge single tasks, and both task claims share claim(),
 * which asks only if a meant task is complete and stores the answer before it is passed on.
 * Waiting rewards are counted on request, so no counter has to be kept in step.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/tasks/CycleQuestCtrl.h"

#include "app/common/read/taskRead.h"
#include "app/constdef/TargetTipDef.h"
#include "app/game/commonView/boxes/progressTips.h"
#include "server/TaskEnum.h"

#include <algorithm>

namespace game {

const Controller<CycleQuestCtrl> cycleQuestCtrlEntry{"CycleQuestCtrl", Stage::EARLY};

std::vector<CycleQuestCtrl::Task> CycleQuestCtrl::getTaskList() const
{
	std::vector<Task> open;
	for (const Task &task : data_.tasks)
		if (task.state != QuestStateEnum::REWARDED)
			open.push_back(task);
	// Both groups keep the server's order: with tasks 1 and 3 in progress and 2 and 4 complete,
	// the list reads 2, 4, 1, 3.
	std::stable_partition(open.begin(), open.end(), [](const Task &task) { return task.state == QuestStateEnum::COMPLETE; });
	return open;
}

int CycleQuestCtrl::getMaxRewardActive() const
{
	std::vector<int> boxes = activeTaskRead::getActiveIDs();
	// The last box's target is the full bar. The result is at least 1, even without boxes, so it
	// can be used as a divisor.
	return boxes.empty() ? 1 : std::max(1, activeTaskRead::getTargetActive(boxes.back()));
}

int CycleQuestCtrl::getActiveBoxState(int activeID) const
{
	// This is tested first, because a box that was taken still has its target reached and would
	// otherwise look claimable again.
	if (std::find(data_.rewardActive.begin(), data_.rewardActive.end(), activeID) != data_.rewardActive.end())
		return QuestStateEnum::REWARDED;
	return data_.activeVal >= activeTaskRead::getTargetActive(activeID) ? QuestStateEnum::COMPLETE : QuestStateEnum::PROGRESS;
}

int CycleQuestCtrl::getCompleteCount() const
{
	// Tasks and boxes count alike: two complete tasks and one reached box that hasn't been taken
	// make 3.
	std::vector<int> boxes = activeTaskRead::getActiveIDs();
	return int(
		std::count_if(data_.tasks.begin(), data_.tasks.end(), [](auto &task) { return task.state == QuestStateEnum::COMPLETE; }) +
		std::count_if(boxes.begin(), boxes.end(),
					  [this](int box) { return getActiveBoxState(box) == QuestStateEnum::COMPLETE; }));
}

// --- what the server tells

void CycleQuestCtrl::onMessageRegister()
{
	push("cycleQuestSync", [this](const Value &content) {
		data_ = fromRecord<Data>(content);
		send("MESSAGE_TASK_SYNC", {{"onlyTask", false}});
	});
	push("cycleQuestUpdate", [this](const Value &content) {
		change(fromRecord<std::vector<Task>>(content["tasks"]));
		send("MESSAGE_TASK_DAILY_UPDATE");
		send("MESSAGE_TASK_SYNC", {{"onlyTask", true}});
	});
}

void CycleQuestCtrl::change(const std::vector<Task> &tasks)
{
	for (const Task &task : tasks) {
		auto known =
			std::find_if(data_.tasks.begin(), data_.tasks.end(), [&](const Task &one) { return one.questID == task.questID; });
		// The comparison needs the old state, so it comes before the entry is overwritten. A task
		// told as complete twice gives one tip; one not yet known gives a tip at once if it is
		// complete.
		if (task.state == QuestStateEnum::COMPLETE && (known == data_.tasks.end() || known->state == QuestStateEnum::PROGRESS))
			ZadaDShowTaskTip(gTargetTipDef::TaskType::DailyTask, task.questID,
							 {.isComplete = true,
							  .curProgress = task.progress,
							  .what = taskRead::getDesc(taskRead::getDailyTask(task.questID)["taskID"].toInt())});
		if (known == data_.tasks.end())
			data_.tasks.push_back(task);
		else
			*known = task;
	}
}

// --- claims

void CycleQuestCtrl::claim(std::vector<int> questIDs, std::function<void(const Value &content)> done)
{
	// An empty questIDs stands for all tasks, and is also sent to the server that way.
	bool isAny = std::ranges::any_of(data_.tasks, [&](const Task &task) {
		bool isMeant = questIDs.empty() || std::ranges::find(questIDs, task.questID) != questIDs.end();
		return isMeant && task.state == QuestStateEnum::COMPLETE;
	});
	if (!isAny) // a second tap comes before the list has moved up
		return;
	requestAlone(
		"cycleQuestReward", Value::table({{"questIDs", toRecord(questIDs)}}),
		[this, done = std::move(done)](const Value &content) {
			// The list is replaced before done() sends its message, so listeners that ask this
			// controller find the state after the claim.
			data_.tasks = fromRecord<std::vector<Task>>(content["taskList"]);
			// activeSum is the total that is kept; activeVal in the same answer is only handed on
			// with the message.
			data_.activeVal = content["activeSum"].toWhole();
			// A failed claim of all tasks reports questID 0, as it has no single task to name.
			done(content);
		},
		[questIDs](int) { send("MESSAGE_TASK_DAILT_RECEIVE_FAIL", {{"questID", questIDs.empty() ? 0 : questIDs.front()}}); });
}

void CycleQuestCtrl::reqGetReward(int questID)
{
	claim({questID}, [questID](const Value &content) {
		send("MESSAGE_TASK_DAILT_RECEIVE",
			 {{"questID", questID}, {"activeVal", content["activeVal"]}, {"reward", content["reward"]}});
	});
}

void CycleQuestCtrl::reqGetAllReward()
{
	claim({}, [](const Value &content) {
		// The answer lists the ids, while the message carries a table keyed by them: 4 and 7
		// become {4: true, 7: true}.
		Value taken = Value::table();
		for (const Value &questID : content["flagMap"].items())
			taken.set(questID, true);
		send("MESSAGE_TASK_DAILT_ALL_RECEIVE", {{"taskList", content["taskList"]},
												{"flagMap", taken},
												{"activeVal", content["activeVal"]},
												{"reward", content["reward"]}});
	});
}

void CycleQuestCtrl::reqGetAllActiveReward()
{
	request(
		"cycleActiveReward", Value::table(),
		[this](const Value &content) {
			// The ids are appended to those already taken, which makes getActiveBoxState() answer
			// REWARDED for them.
			for (int activeID : fromRecord<std::vector<int>>(content["activeIDs"]))
				data_.rewardActive.push_back(activeID);
			send("MESSAGE_TASK_ALL_ACTIVE_AWARDS", {{"data", content}});
		},
		[](int) { send("MESSAGE_TASK_SYNC", {{"onlyTask", true}}); });
}

void CycleQuestCtrl::resetData(bool)
{
	data_ = {};
}

} // namespace game
