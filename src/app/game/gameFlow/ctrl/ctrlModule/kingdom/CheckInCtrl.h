#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "app/game/gameFlow/ctrl/OneAtATime.h"
#include "engine/base/Fields.h"

namespace game {

// The daily check-in: what the stars have told today, and the requests for more. "Today" is the server's day. Results are rows of
// daily_checkin_reward.
class CheckInCtrl : public OneAtATime<CtrlBase> {
public:
	struct boxState {
		enum Number { close = 1, full, empty };
	};

	bool isCheckInToday() const; // for nothing
	bool isSeniorToday() const;  // paid, at least once
	int getLastRewardIndex() const { return data_.lastRewardIndex; }
	int seniorIndex() const { return data_.seniorIndex; } // of the latest paid one; also which buff it is
	Value getBuffDesc() const;                            // a deferred text; "": there is no buff
	Value getOldBuffDesc() const;                         // of the buff that the latest one has replaced
	bool isSenior() const { return data_.isSenior; }      // the latest was a paid one
	bool isFirstSeniorToday() const { return data_.seniorCount == 1; }
	int getCheckUpDays() const { return data_.days; } // with a check-in, towards the boxes
	int getBoxState(int boxID) const;
	int64_t getExchangeItemID() const; // which pays a check-in

	Value getItemRewardsConfig() const; // [{name, probability [chance], rewardShow}], for each result, free and then with a token
	Value getBuffRewardsConfig() const; // [{picture, probability [3], rewardShow [3 texts]}], one for each constellation

	void reqCheckUp() { ask(false); }
	void reqSeniorCheckUp() { ask(true); }

	void onMessageRegister() override;
	void resetData(bool backToLogin) override;

private:
	void ask(bool isSenior);

	struct Data {
		int64_t checkInTime = 0, seniorTime = 0;
		int seniorCount = 0, lastRewardIndex = 0, seniorIndex = 0, oldIndex = 0, days = 0;
		std::vector<int> boxIDs;
		bool isSenior = false;
		FIELDS(checkInTime, seniorTime, seniorCount, lastRewardIndex, seniorIndex, oldIndex, days, boxIDs, isSenior)
	} data_;
};

} // namespace game
