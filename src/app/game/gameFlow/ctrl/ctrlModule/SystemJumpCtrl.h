#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// Sends the player to a page of the game: JumpTo(JumpDef::JumpID::LIBRARY).
class SystemJumpCtrl : public CtrlBase {
public:
	// param is what the page's screen is opened with. A locked system tells what it wants, and stays closed; an id
	// below 1 is no page.
	void JumpTo(int jumpID, const Value &param = {}) const;
	bool isUnlock(int jumpID) const;
	void enterSystem(int systemID, const Value &param = {}) const; // through its first page
	bool hasScreen(int systemID) const;                            // somebody has built it
};

} // namespace game
