#pragma once

#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityBaseCtrl.h"

namespace game {

// The tasks of the week. Its event has three stages: seen, open, and only rewards left.
//
// MESSAGE_LIMITED_DATA_UPDATE: something has changed; _COMPLETE_ANI {questID}: its reward has been claimed.
class ActivityLimitedTimeCtrl : public ActivityBaseCtrl {
public:
	enum ActivityStage { NOTICE = 1, OPEN, SETTLE };
	struct Task {
		int questID = 0;
		int64_t progress = 0;
		int state = 0; // QuestStateEnum
		FIELDS(questID, progress, state)
	};
	bool isOpen(int activityID) const { return !getActivity(activityID).isEnd(); }
	bool hasActivityInfo(int activityID) const { return tasks_.contains(activityID); }
	std::vector<Task> getAllTaskData(int activityID) const;
	int getFirstActivityID() const;            // of those that are on; 0: none
	int getWaitingCount(int activityID) const; // rewards, and one for an event that he hasn't looked at; 0: of all
	void setCheckRedPoint(int activityID);     // he looks at it
	void reqGetReward(int activityID, int questID);

	void onMessageRegister() override;
	void resetData(bool backToLogin) override;

private:
	bool isMine(const Activity &activity) const override;
	void onActivityChange(const Activity &, std::string_view) override { send("MESSAGE_LIMITED_DATA_UPDATE"); }
	void update(int activityID, const Task &news);
	std::map<int, std::vector<Task>> tasks_; // by event
};

} // namespace game
