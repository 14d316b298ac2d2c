#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "engine/base/Fields.h"

namespace game {

// Who sits in the prison. Each is judged after a while, which brings something. MESSAGE_PRISON_SYNC_DATA: it has changed.
class PrisonCtrl : public CtrlBase {
public:
	struct Prisoner {
		int64_t id = 0, prisonerID = 0, caughtTime = 0; // the row of "prisoner"
		FIELDS(id, prisonerID, caughtTime)
	};
	const std::vector<Prisoner> &getPrisoners() const { return data_.prisoners; }
	int getMaxNum() const { return data_.maxNum; }
	bool isPrisonerMax() const { return int(data_.prisoners.size()) >= data_.maxNum; }
	double getRestoreMaxTimeEx() const;                   // seconds until the last of them has been judged
	int64_t getJudgeTime(const Prisoner &prisoner) const; // seconds left until then

	// News that are told once: each getter gives nothing after the first time.
	int64_t getNewUnlockPrisonerID() { return std::exchange(data_.newUnlockID, 0); }
	Value getAutoPrisonerReward();         // what the judgements have brought
	Value getTrialData(int trialID) const; // {curVal, maxVal, cycleTime, beginTimestamp}, or nothing

	void onMessageRegister() override;
	void resetData(bool) override { data_ = {}; }

private:
	struct Data {
		std::vector<Prisoner> prisoners;
		int maxNum = 1;
		int64_t newUnlockID = 0;
		Value trials, autoReward;
	} data_;
};

} // namespace game
