#pragma once

#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityBaseCtrl.h"

namespace game {

// The themed months: which are on, their doors and screens (ActivityMonthlyDef), and their boxes. Tasks and boards have
// controllers of their own.
class ActivityMonthlyCtrl : public ActivityBaseCtrl {
public:
	bool isAcitivtyLogicEnd(int activityID, int logicType) const; // what of it still works: see activityTemplateRead
	std::string getEntranceNode(int activityID) const;            // "": none
	std::string getTipView(int activityID) const;
	void openMainView(int activityID) const;
	int getCurActivityID() const;    // the month that is on, or 0
	std::string getMainView() const; // its screen; without a month that of any, which says so
	void setTipSeen(int activityID); // its announcement opens once
	void requestOpenMonthBox(int activityID,
							 int monthType); // shows what was in it; then MESSAGE_ACTIVITY_MONTHLY_OPEN_BOX, also when refused

private:
	void onInitActivityInfo(const std::vector<Activity> &months) override;
	bool isToBeAnnounced(int activityID) const;
	void announce(int activityID);
	bool isMine(const Activity &activity) const override;
	void onActivityChange(const Activity &activity, std::string_view syncType) override;
};

} // namespace game
