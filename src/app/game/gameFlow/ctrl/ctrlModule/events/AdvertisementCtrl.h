#pragma once

#include "app/common/ItemInfo.h"
#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// Adverts that pay: whether the player may watch one now, and one loaded in time for it. The server counts them and gives what
// they bring; it says so by itself.
//
// MESSAGE_ADVERTISEMENT_UPDATE: one has been loaded or watched, or the wait has changed.
class AdvertisementCtrl : public CtrlBase {
public:
	void onAdClick();                          // the way in: opens the offer, or tells why there is none now
	int64_t getCdTimestamp() const;            // when the next one may begin, server seconds; 0: now, or never today
	int getLeft() const;                       // today
	bool mayWatch() const;                     // else it has said why
	void startClickCd() const;                 // he has pressed the button
	static std::vector<ItemInfo> getRewards(); // an example of what one may bring, anew each time

	void takeReward(const Value &content); // {rewardTimes, lastRewardTime, list}
	void refreshADButtonLogic();
	void onMessageRegister() override;
	void resetData(bool) override {} // the next login tells them anew

private:
	int limitTime() const;
	int64_t nextTime() const;
	void take(const Value &content);
	int rewardTimes = 0;
	int64_t lastRewardTime = 0;
};

} // namespace game
