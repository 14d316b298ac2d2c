#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// A screen that a jump can open at a certain place. If the screen is open already, onJump() gets what the screen would have
// been opened with.
struct JumpTarget {
	virtual ~JumpTarget() = default;
	virtual void onJump(const Value &param) = 0;
};

// The campaign's map. It opens without being told what for, and hears of the jump afterwards.
struct CampaignMap {
	virtual ~CampaignMap() = default;
	virtual void onCampaignJump(int jumpID, const Value &param) = 0;
};

// Sends the player to a page of the game: JumpTo(JumpDef::JumpID::LIBRARY).
class SystemJumpCtrl : public CtrlBase {
public:
	// param is what the page's screen is opened with. False: the page can't be opened now, and a message has told the player
	// why; or the id is below 1, which is no page.
	bool JumpTo(int jumpID, const Value &param = {}) const;
	bool isUnlock(int jumpID) const;                               // also false while the page has no screen
	bool enterSystem(int systemID, const Value &param = {}) const; // through its first page
	bool hasScreen(int systemID) const;                            // whether the system's first page has a screen
};

} // namespace game
