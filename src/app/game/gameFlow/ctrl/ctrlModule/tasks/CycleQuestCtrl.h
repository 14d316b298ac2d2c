#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "app/game/gameFlow/ctrl/OneAtATime.h"
#include "engine/base/Fields.h"
#include "server/TaskEnum.h"

namespace game {

// The day's tasks, and the boxes that their activity opens. The server counts them; here they are kept, shown and claimed.
class CycleQuestCtrl : public OneAtATime<CtrlBase> {
public:
	struct Task {
		int questID = 0;
		int64_t progress = 0;
		int state = QuestStateEnum::PROGRESS;
		FIELDS(questID, progress, state)
	};

	std::vector<Task> getTaskList() const; // whose reward hasn't been taken; the complete ones first
	int64_t getActiveVal() const { return data_.activeVal; }
	int getMaxRewardActive() const; // what fills the bar
	int getActiveBoxState(int activeID) const;
	int getCompleteCount() const; // rewards that wait
	bool hasComplete() const { return getCompleteCount() > 0; }

	void reqGetReward(int questID);
	void reqGetAllReward();
	void reqGetAllActiveReward(); // of all boxes that have been reached

	void onMessageRegister() override;
	void resetData(bool backToLogin) override;

private:
	void change(const std::vector<Task> &tasks);
	void claim(std::vector<int> questIDs, std::function<void(const Value &content)> done);

	struct Data {
		std::vector<Task> tasks;
		int64_t activeVal = 0;
		std::vector<int> rewardActive;
		FIELDS(tasks, activeVal, rewardActive)
	} data_;
};

} // namespace game
