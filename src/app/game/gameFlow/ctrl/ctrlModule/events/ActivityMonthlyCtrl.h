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
	void requestOpenMonthBox(int activityID,
							 int monthType); // shows what was in it; then MESSAGE_ACTIVITY_MONTHLY_OPEN_BOX, also when refused

private:
	bool isMine(const Activity &activity) const override;
	void onActivityChange(const Activity &activity, std::string_view syncType) override;
};

} // namespace game
