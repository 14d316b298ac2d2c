#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "engine/base/Fields.h"

namespace game {

// The tasks of themed months, which follow one another in chains, and the keys to their boxes that they bring.
//
// MESSAGE_ACTIVITY_MONTHLY_TASK_SYNC: all of them; _TASK_UPDATE {questID}: one has moved on; _TASK_REWARD {questID}: one was
// claimed.
class ActivityTaskCtrl : public CtrlBase {
public:
	struct Quest {
		int questID = 0;
		int64_t progress = 0;
		int state = 0; // QuestStateEnum
		FIELDS(questID, progress, state)
	};
	std::map<int, std::vector<Quest>> getAllTaskActivityData() const { return quests_; } // by event
	std::vector<Quest> getTaskActivityData(int activityID) const;
	std::optional<Quest> getTaskQuestData(int activityID, int questID) const;
	int64_t getTaskProgress(int activityID, int questID) const;
	int getTaskState(int activityID, int questID) const;
	bool hasTaskComplete(int activityID) const;
	bool hasTaskTabComplete(int activityID, int label) const; // among the tasks of that tab

	Value getBoxKeyNum(int activityID) const; // [type, key item, count]; nothing: its box has no keys
	bool isBoxComplete(int activityID) const; // the player has them
	void requestGetActivityTaskReward(int activityID, int questID);

	void onMessageRegister() override;
	void initData() override { quests_.clear(); } // a logout leaves them to screens that stay open

private:
	void takeReward(const Value &content);
	std::map<int, std::vector<Quest>> quests_; // by event
};

} // namespace game
