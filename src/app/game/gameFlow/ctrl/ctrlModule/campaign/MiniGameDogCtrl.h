#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

#include <map>

namespace game {

// How far the player is in the line game: which stages are open, what he reached there, and which the campaign will open.
class MiniGameDogCtrl : public CtrlBase {
public:
	bool isOpen(int sectionID) const; // the one before is won, and the campaign's stage too
	bool isPassed(int sectionID) const { return scores_.contains(sectionID); }
	int getScore(int sectionID) const;        // the best one; 0: never won
	Value getUnlockDesc(int sectionID) const; // a deferred text: what is still to be done
	int getCurSection() const;                // open and not won yet, else the last open one
	int getNewCount() const;                  // open ones that have never been won

	// --- for the campaign's map
	struct Place {
		int direction = 0; // where its arrow points: 1 right, 2 left, 3 down, 4 up; 0: beside the sign, where there is room
		double x = 0, y = 0;
	};
	std::optional<Place> getSectionUnlockInfo(int campaignSectionID) const; // winning that stage opens some here
	int getFirstLockSectionNum() const;                                     // that the campaign keeps closed; 0: none

	// Tells the server how an attempt ended. A victory is answered by exactly one of MESSAGE_MINIGAME_DOG_SECTION_PASS and
	// MESSAGE_MINIGAME_DOG_SECTION_PASS_FIAL (refused or lost): {sectionID, score, reward}. What comes after a later report
	// is kept, and only MESSAGE_MINIGAME_DOG_DATA_SYNC tells of it.
	void reqSectionPass(int sectionID, int score, bool isWin, int playTimes);

	void onMessageRegister() override;
	void resetData(bool /*backToLogin*/) override { scores_.clear(); }

	Value stageFiles = Value::table(); // as TinySaveDogMapUtils has read them, by name

private:
	std::map<int, int> scores_; // of the stages won
	int reports_ = 0;           // sent since the start
};

} // namespace game
