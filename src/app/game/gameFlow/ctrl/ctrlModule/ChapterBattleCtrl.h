#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "engine/base/Enum.h"

namespace game {

// How far the player has come in the campaign.
class ChapterBattleCtrl : public CtrlBase {
public:
	ENUM(SectionStatus, BATTLE_NONE = 0, BATTLE_ING, BATTLE_COMPLETE);

	Value getChaptersInfo(int chapterID) const; // {chapterID, sectionID, status, ...}; nothing while it is not open
	int getCurChapterID() const;                // the furthest one; 0: none
	int getCurPrgSection(int chapterID) const;  // the stage to be won next, or the last one when all are

	// Begins that stage with the player's active party.
	void battleCurSection();

	void onMessageRegister() override;
	void resetData(bool backToLogin) override;

private:
	std::map<int, Value> chapters_;
};

} // namespace game
