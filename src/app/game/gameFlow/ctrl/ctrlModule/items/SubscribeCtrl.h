#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// The player's subscription.
class SubscribeCtrl : public CtrlBase {
public:
	struct SubscribeType {
		enum Number { MONTH = 1, FOREVER };
	};
	bool isRunning() const;
	bool hasSubscribeByType(int type) const; // and it runs
	bool isSubscribeForever() const { return hasSubscribeByType(SubscribeType::FOREVER); }

	double getEndTime() const { return data_["endTimestamp"].toReal(); } // server seconds; -1: never, 0: it has never begun
	int64_t getDailyRewardTime() const { return data_["dailyRewardTimestamp"].toWhole(); } // 0: not yet today
	bool canGet() const;                                                                   // today's present waits
	void reqSubscribeReward();                                                             // and it is shown

	void onMessageRegister() override;
	void resetData(bool) override { data_ = {}; }

private:
	Value data_; // the content of subscribeSync
};

} // namespace game
