#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

#include <set>

namespace game {

// Knows which stories of heroes and partners the player may hear, and whose reward he has got.
// How one is told: app/game/commonView/reward/storyFlows.h.
class characterPlotCtrl : public CtrlBase {
public:
	bool isOpen(const Value &plot) const;      // a row of characterPlotRead: somebody would tell it
	bool hasReward(const Value &plot) const;   // it brings something that the player hasn't got yet
	int getWaitingCount(int64_t roleID) const; // stories that are open and bring something; 0: everybody's

	// {roleID, plotOrder}. MESSAGE_STORY_GETREWARD {rewardData {rewards}} follows in any case, without rewards after a refusal.
	void requestGetPlotReward(const Value &data);

	void onMessageRegister() override;
	void resetData(bool backToLogin) override;

private:
	std::set<int64_t> rewarded_;
};

} // namespace game
