#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// Sends the player to a page of the game: JumpTo(JumpDef::JumpID::LIBRARY).
class SystemJumpCtrl : public CtrlBase {
public:
	// param is what the page's screen is opened with. False: it is closed, and the player has been told why; or there is no such
	// page, as for ids below 1.
	bool JumpTo(int jumpID, const Value &param = {}) const;
	bool isUnlock(int jumpID) const; // and built
	bool enterSystem(int systemID, const Value &param = {}) const; // through its first page
	bool hasScreen(int systemID) const;							   // somebody has built it
};

} // namespace game
