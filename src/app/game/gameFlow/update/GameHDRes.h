#pragma once

#include "app/common/tabMachine/Flow.h"

namespace game {

// The large pictures and films that come on demand. The root flow starts it on the way to the login.
class GameHDRes : public vandoContext {
public:
	STEPS(GameHDRes, event)

	virtual Tab tabInitHDRes(bool isWhite); // sends "MESSAGE_HD_RES_INIT_OVER" however it ends
	virtual Tab tabVerifyAllFiles();
	virtual Tab tabStartAutoHDRes();
};

// Writes files beside the game.
class GameFileMgr : public vandoContext {
public:
	STEPS(GameFileMgr, event)

	virtual Tab tabInitFileMgr(); // once; later runs end at once
};

extern GameHDRes *gGameHDRes;
extern GameFileMgr *gGameFileMgr;

} // namespace game
