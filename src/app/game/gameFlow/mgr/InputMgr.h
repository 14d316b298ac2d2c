#pragma once

#include "app/game/gameFlow/mgr/GameMgr.h"

namespace game {

// Notices that nobody plays any more, and tells the root flow, which gives the player's place free.
class InputMgr : public MgrBase {
public:
	void watchInputIdle(); // from now on, until it has been noticed once
	void updateInputTime();

private:
	double lastInput_ = 0; // on the director's clock
};

extern InputMgr *gInputMgr;

} // namespace game
