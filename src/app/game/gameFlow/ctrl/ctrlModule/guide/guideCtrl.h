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
	void mainGuideEnd(); // there is no main guide left

	// A guide that a feature has asked for while another one ran. The latest waits.
	void setWaitingTriggerGuide(int64_t id) { data_.waitingTrigger = id; }
	void runCanPlayTriggerGuide();
	void checkTriggersCompleteStatus();                // it may have been finished in another way meanwhile
	void setMildGuide(int64_t id) { data_.mild = id; } // the hint that stands until its guide is finished
	void checkCurrentMildGuide();

	bool isPlotPlayed(int64_t plotID) const { return data_.plots.contains(plotID); }
	Value getAllPlayedPlotIDList() const;         // [{plotID}]
	void requireSavePlotData(const Value &plots); // [{plotID, isPlayed}]

	void onMessageRegister() override;
	void resetData(bool) override { data_ = {}; }

private:
	struct Data {
		std::set<int64_t> guides, plots;
		int64_t waitingTrigger = 0, mild = 0;
	} data_;
};

} // namespace game
