#pragma once

#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityBaseCtrl.h"

namespace game {

// The season: whether one is on, what of it still works, and whether the player has been led through it. Its battles are
// ActivityChapterCtrl's.
class ActivitySeasonCtrl : public ActivityBaseCtrl {
public:
	int getCurActivityID() const { return activityList.empty() ? 0 : activityList.begin()->first; } // 0: none is on
	bool getCurActivityIsOpen() const { return getActivityIsOpenByID(getCurActivityID()); }
	bool isAcitivtyLogicEnd(int activityID, int activityType, int logicType) const;
	std::string getEntranceNode(int activityID) const;

	void setIsNavigateOpen(int activityID); // for this time; the next season leads him again
	bool getIsNavigateOpen(int activityID) const;

private:
	bool isMine(const Activity &activity) const override;
	void onActivityChange(const Activity &activity, std::string_view syncType) override;
};

} // namespace game
