#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// A screen that goes on to a place of its own: when it is open already, a jump there tells it what it would have been opened
// with.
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
	// param is what the page's screen is opened with. False: it is closed, and the player has been told why; or there is no such
	// page, as for ids below 1.
	bool JumpTo(int jumpID, const Value &param = {}) const;
	bool isUnlock(int jumpID) const;                               // and built
	bool enterSystem(int systemID, const Value &param = {}) const; // through its first page
	bool hasScreen(int systemID) const;                            // somebody has built it
};

} // namespace game
