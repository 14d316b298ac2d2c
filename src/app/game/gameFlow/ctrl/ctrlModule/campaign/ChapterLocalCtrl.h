#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

#include <map>

namespace game {

// What the client alone knows of a chapter: whether it may be entered, which one has newly become so and waits to be shown
// on the map, and which stories before a battle the player has seen.
//
// It is asked with chapter data: {chapterID, sectionID, chapterType}.
class ChapterLocalCtrl : public CtrlBase {
public:
	bool isUnlock(const Value &chapterData) const;
	bool isClose(const Value &) const { return false; }  // none closes again
	Value getUnlockDesc(const Value &chapterData) const; // a deferred text: what is missing

	int getNewUnlockChapterID(int world) const; // 0: none waits
	void clearNewUnlockChapterID(int world) { newUnlock_.erase(world); }

	bool getPlotIsPlayed(const Value &chapterData) const; // of its stage
	void setPlotIsPlayed(const Value &chapterData, bool isPlayed);

	// Whose story after the first victory the player hasn't heard yet; nothing: none, or the victory never counted.
	Value getEndPlotDue() const;
	void setEndPlotDue(const Value &chapterData);

	void onMessageRegister() override;
	void resetData(bool backToLogin) override;

private:
	std::map<int, int> newUnlock_; // by world
};

// The same for a stage.
class SectionLocalCtrl : public CtrlBase {
public:
	bool isUnlock(const Value &chapterData) const; // won, or the next one
	bool isClose(const Value &) const { return false; }
};

} // namespace game
