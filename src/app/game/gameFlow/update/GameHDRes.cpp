#include "app/game/gameFlow/update/GameHDRes.h"

#include "app/common/gameMessageManager.h"
#include "app/common/tabMachine/g_t.h"

namespace game {

GameHDRes *gGameHDRes = nullptr;
GameFileMgr *gGameFileMgr = nullptr;

Tab GameHDRes::tabInitHDRes(bool)
{
	return Tab{{"s1", [] { send("MESSAGE_HD_RES_INIT_OVER"); }}};
}

Tab GameHDRes::tabVerifyAllFiles() { return g_t::delay(); }
Tab GameHDRes::tabStartAutoHDRes() { return g_t::delay(); }
Tab GameFileMgr::tabInitFileMgr() { return g_t::delay(); }

} // namespace game
