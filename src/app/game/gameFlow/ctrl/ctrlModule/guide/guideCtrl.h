#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

#include <set>

namespace game {

// Which guides the player has been through and which stories were seen, as the server keeps it.
class guideCtrl : public CtrlBase {
public:
	bool isGuideFinished(int64_t id) const { return data_.guides.contains(id); }
	void finishGuide(int64_t id);
	void finishAllMainGuide();
	void mainGuideEnd(); // there is no main guide to start now

	// Guides to systems that have come open wait for their turn: one plays after each victory, so that a lord to whom several
	// open at once isn't led about for minutes.
	void setWaitingTriggerGuide(int64_t id);
	void runCanPlayTriggerGuide();      // the first of them, if none has played since the last victory
	void checkTriggersCompleteStatus(); // some may have been finished in another way meanwhile
	void checkCurrentMildGuide();

	// Whoever was let go by a guide is only reminded of it from then on, until he logs in anew.
	bool isOnlyReminder(int64_t id) const { return reminders_.contains(id); }
	void onlyRemind(int64_t id) { reminders_.insert(id); }

	bool isPlotPlayed(int64_t plotID) const { return data_.plots.contains(plotID); }
	Value getAllPlayedPlotIDList() const;         // [{plotID}]
	void requireSavePlotData(const Value &plots); // [{plotID, isPlayed}]

	void onMessageRegister() override;
	void resetData(bool backToLogin) override;

private:
	void collectOpen();
	void giveTurn(); // after a victory, at a login, when a system has opened
	struct Data {
		std::set<int64_t> guides, plots;
		std::vector<int64_t> waitingTriggers;
		int64_t mild = 0;
		bool isTurn = false; // one may play
	} data_;
	std::set<int64_t> reminders_; // also after a lost link
};

} // namespace game
