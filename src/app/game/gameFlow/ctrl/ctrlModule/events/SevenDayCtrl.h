#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "engine/base/Fields.h"

namespace game {

// The presents of the first seven days on which the lord comes.
class SevenDayCtrl : public CtrlBase {
public:
	struct Data {
		int64_t loginDays = 0, updateTimestamp = 0;
		std::vector<int64_t> rewardData; // the days whose present he has
		FIELDS(loginDays, updateTimestamp, rewardData)
	};
	struct Day {
		Value cfg; // {loginTime: which day it is, reward}
		bool isGet = false;
		bool waits = false; // it can be taken
	};
	const Data &getData() const { return data_; }
	std::vector<Day> getAllList() const;
	int countWaiting() const;
	bool isOver() const; // he has had all of them
	void reqReward();    // takes all that waits, and shows it

	void onMessageRegister() override;
	void resetData(bool) override { data_ = {}; }

private:
	Data data_;
};

} // namespace game
