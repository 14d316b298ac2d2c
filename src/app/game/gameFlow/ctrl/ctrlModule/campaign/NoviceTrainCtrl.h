#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/FightReport.h"
#include "engine/base/Fields.h"

namespace game {

// Which exercises the lord has won, and the reward for all of them.
class NoviceTrainCtrl : public CtrlBase {
public:
	bool isDone(int trainID) const;
	bool isRewarded() const { return data_.isRewarded; }
	bool hasReward() const; // it waits
	void reqDone(int trainID);
	void reqReward(); // takes and shows it

	bool isFastPass() const; // for developers: exercises play by themselves
	void setFastPass(bool isOn);

	void onMessageRegister() override;
	void onEnterGame() override;
	void resetData(bool) override { data_ = {}; }

private:
	struct Data {
		std::vector<int64_t> done;
		bool isRewarded = false;
		FIELDS(done, isRewarded)
	};
	void sendReport();
	Data data_;
	FightReport report_{"NoviceTrain"}; // of the last one that was won
};

} // namespace game
