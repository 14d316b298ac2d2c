#pragma once

#include "app/common/ItemInfo.h"
#include "app/constdef/ReportDef.h"
#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "engine/base/Fields.h"

#include <optional>

namespace game {

// Affairs of state: people wait outside the throne hall, one of them stands before the lord, and he decides.
//
// What it tells on the bus is MSSSAGE_SERVER_REPORT_...: TIMESCHANGE when more or fewer people wait, READR when somebody has come
// in, PROCESSBACK {eventID, choice, reward, isWise} after a decision, READALL {count, reward, isWise} after the minister's. What
// these have brought is shown wherever the player is; then comes EVENTOVER.
class ReportCtrl : public CtrlBase {
public:
	struct Choice {
		Value text;
		std::vector<ItemInfo> cost, reward; // the reward as it would be paid out now
		bool hasSequel = false;             // somebody will come and tell
	};
	int64_t waitingReport() const { return data_.waitingReport; } // the event that waits for a decision; 0: nobody stands there
	Choice getChoice(int choice) const;                           // of that event, by gReportChoiceType

	int64_t getTimes() const { return data_.times; } // people outside
	int64_t getMaxTimes() const { return data_.maxTimes; }
	int getTimesState() const;          // ReportDef::TimesStateType
	double getRestoreMaxTimeEx() const; // seconds until as many wait as can; 0: they do
	int64_t getUntilWise() const;       // 1: the next decision is a wise one

	void reqNext();
	void reqDecide(int choice);
	void reqMinister(); // decides all daily matters
	void reqRecover(int64_t summons);

	void onMessageRegister() override;
	void resetData(bool backToLogin) override;

private:
	void take(const Value &content);
	void tell(const Value &answer);

	struct Data {
		int64_t times = 0, maxTimes = 0, next = 0, decided = 0, waitingReport = 0;
		FIELDS(times, maxTimes, next, decided, waitingReport)
	} data_;
};

} // namespace game
