#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

#include <algorithm>
#include <set>

namespace game {

// Which guides the player has been through and which stories were seen, as the server keeps it.
class guideCtrl : public CtrlBase {
public:
	bool isGuideFinished(int64_t id) const { return data_.guides.contains(id); }
	void finishGuide(int64_t id);
	void finishAllMainGuide();
	static bool isReached(const Value &guide); // its row: he is where it leads, by whatever way, or it makes no sense now
	void mainGuideEnd();                       // no main guide leads now: the others have their turn

	// Guides to systems that have come open wait for their turn: one plays after each victory, so that a lord to whom several
	// open at once isn't led about for minutes.
	void setWaitingTriggerGuide(int64_t id);
	void runCanPlayTriggerGuide();      // the first that may lead, if none has played since the last victory
	void checkTriggersCompleteStatus(); // some may have been finished or reached in another way meanwhile
	void checkCurrentMildGuide();       // starts what reminds while nothing leads

	// Whoever has let a guide go is only reminded of it from then on, until he logs in anew. GameGuide::letGo() does it.
	bool isOnlyReminder(int64_t id) const { return std::ranges::count(reminders_, id) > 0; }
	void onlyRemind(int64_t id);

	bool isPlotPlayed(int64_t plotID) const { return data_.plots.contains(plotID); }
	Value getAllPlayedPlotIDList() const;         // [{plotID}]
	void requireSavePlotData(const Value &plots); // [{plotID, isPlayed}]

	void onMessageRegister() override;
	void resetData(bool backToLogin) override;

private:
	void onBattleEnd();
	void collectOpen();
	struct Data {
		std::set<int64_t> guides, plots;
		std::vector<int64_t> waitingTriggers;
		bool isTurnOver = false; // one has played since the last victory, or the last battle is lost
	} data_;
	std::vector<int64_t> reminders_; // the latest first; also after a lost link
};

} // namespace game
