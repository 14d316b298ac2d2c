#pragma once

#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityBaseCtrl.h"

namespace game {

// The event on one world of the campaign: raiders hide in its stages. Its row of battle_map: {rareMonster, rareMonsterNum by day,
// drops, picture, name}. Stages: gActivityMapStage.
class ActivityBattleMapCtrl : public ActivityBaseCtrl {
public:
	Activity getActivityByWorld(int world) const; // an empty one: nothing happens there
	bool isOpenActivityByWorld(int world) const;
	int getWorld() const; // where it is, or will be; 0: nowhere
	Value getBattleCfg(int activityID) const;
	int getMostToday(int world) const;        // raiders that can be caught
	std::vector<int64_t> getGiftList() const; // goods for money that are sold only meanwhile

	// A world where it is on has a dot until it has been looked at that day.
	void saveTodayClickMap(int world) const;
	bool isNewToday(int world) const;

protected:
	bool isMine(const Activity &activity) const override;
	void onInitActivityInfo(const std::vector<Activity> &all) override;
	void onActivityChange(const Activity &activity, std::string_view syncType) override;
};

} // namespace game
