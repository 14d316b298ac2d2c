#pragma once

#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityCenterCtrl.h"

namespace game {

// Base of the controllers that follow events of their kinds. Its activityList is right before the two hooks are called.
//
//	bool isMine(const Activity &activity) const override { return activity.activityType == ActivityTypeEnum::TOPIC_SEASON; }
//	void onActivityChange(const Activity &activity, std::string_view syncType) override
//	{ send("MESSAGE_ACTIVITY_SEASON_SYNC", ...); }
class ActivityBaseCtrl : public CtrlBase {
public:
	Activity getActivity(int id) const; // an empty one when it isn't on
	Activity getActivityByID(int id) const { return getActivity(id); }
	Activity getActivityByType(int type) const;
	bool hasActivityByType(int type) const { return bool(getActivityByType(type)); }
	bool getActivityIsOpenByID(int id) const { return !getActivity(id).isEnd(); }

	void onMessageRegister() override; // whoever overrides it calls this one too
	void resetData(bool) override { activityList.clear(); }

protected:
	virtual bool isMine(const Activity &activity) const = 0;
	virtual void onInitActivityInfo(const std::vector<Activity> & /*all of mine*/) {} // after a login
	virtual void onActivityChange(const Activity &activity, std::string_view syncType) = 0;
	void addActivity(const Activity &activity) { activityList[activity.id] = activity; }
	void removeActivity(int id) { activityList.erase(id); }

	std::map<int, Activity> activityList; // by id
};

} // namespace game
