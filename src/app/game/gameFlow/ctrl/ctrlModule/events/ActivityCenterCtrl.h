#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/Activity.h"

namespace game {

// When an event that is only announced will begin, server seconds; nothing once it has.
std::optional<int64_t> getBeginOfAnnounced(const Activity &activity);
bool isFoughtOut(const Activity &activity); // no battle is possible any more, though it can still be looked at

// The events that are on. Each change is told as MESSAGE_ACTIVITY_CENTER_SYNC {activity, syncType: gSyncType}, when all is
// up to date here; after a login comes MESSAGE_ACTIVITY_CENTER_INIT_SYNC.
class ActivityCenterCtrl : public CtrlBase {
public:
	std::map<int, Activity> getActivityList() const { return activities_; } // by id
	Activity getActivity(int id) const;                                     // an empty one when it isn't on
	Activity getTimed(int id) const; // whose time a button or card tells: while a dungeon is announced, another that is open
	Activity getActivityByType(int type) const; // the first of an ActivityTypeEnum

	void onMessageRegister() override;
	void resetData(bool) override { activities_.clear(); }

private:
	std::map<int, Activity> activities_;
};

} // namespace game
