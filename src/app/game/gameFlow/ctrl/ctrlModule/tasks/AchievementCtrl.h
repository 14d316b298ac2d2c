#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "app/game/gameFlow/ctrl/OneAtATime.h"
#include "engine/base/Fields.h"
#include "server/TaskEnum.h"

namespace game {

// The player's achievements. Of each chain (achievementType) there is one at a time: its reward brings the next.
class AchievementCtrl : public OneAtATime<CtrlBase> {
public:
	struct Achievement {
		int achievementType = 0, curAchievementID = 0;
		int64_t progress = 0;
		int state = QuestStateEnum::PROGRESS;
		int isTop = 0, sortNum = 0; // of its row
		FIELDS(achievementType, curAchievementID, progress, state)
	};

	std::vector<Achievement> getList() const { return achievementList; } // in the order in which they are shown
	std::vector<Achievement> getProgressList() const;                    // without those that are over, or not to be seen yet
	std::optional<Achievement> get(int type) const;
	int64_t getCurProgress(int type) const;
	int getAchievementID(int type) const;
	Value getAchievement(int type) const; // its row
	int64_t getCompleteValue(int type) const;
	Value getDesc(int type) const; // a deferred text
	Value getReward(int type) const;
	bool isComplete(int type) const;
	int getCompleteCount() const;
	std::optional<Achievement> hasComplete() const; // the first one whose reward waits

	void reqGetAchievementReward(int achievementID);
	void reqAchievementProgress();
	void showTaskTip(const Achievement &told); // how far it has come; before tasks are open it waits

	void onMessageRegister() override;
	void resetData(bool backToLogin) override;

private:
	Achievement *find(int type);
	void sync(std::vector<Achievement> all);
	bool change(const Achievement &told); // false: there is no such one
	void sort();

	std::vector<Achievement> achievementList;             // outlives a logout, until the next login's
	std::vector<std::function<void()>> taskTipUnlockTemp; // tips that wait until tasks are open
};

} // namespace game
