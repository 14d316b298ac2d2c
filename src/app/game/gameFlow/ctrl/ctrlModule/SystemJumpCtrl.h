#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// Sends the player to a page of the game: JumpTo(JumpDef::JumpID::LIBRARY).
class SystemJumpCtrl : public CtrlBase {
public:
	// param is what the page's screen is opened with. A locked system tells what it wants, and stays closed.
	void JumpTo(int jumpID, const Value &param = {}) const;
	bool isUnlock(int jumpID) const;
};

} // namespace game
