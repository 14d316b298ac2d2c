#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/game/gameFlow/mgr/GameMgr.h"

namespace game {

// Keeps the game within the machine's memory: on weak machines screens are not kept for later, and what nobody shows
// is dropped as soon as memory runs short.
class ResMgr : public MgrBase {
public:
	void initDeviceInfo();
	bool isLowDevice() const { return isLow_; }
	bool isNeedFreeMemory() const;             // a weak machine that has little left
	void startWatchBattleMemory();             // frees during battles, where nobody opens a screen
	Tab tabFreeRes(bool ignoreFreeUI = false); // what nothing holds; screens that are kept for later, too
	// Whether the finer forms of these pictures are fetched: now, or not at all.
	void setImageLODList(const std::vector<std::string> &images, bool isFine) const;
	void checkAndCreateSpriteFrameLocal(const std::vector<std::string> &frameNames) const; // as the installed game has them
	int64_t showMemoryUsage() const; // of the whole program, in MB; also printed

private:
	void s1() override;
	Flow<> watchBattle(Context &c);
	void free(bool ignoreFreeUI);
	bool isLow_ = false;
};

extern ResMgr *gResMgr;

} // namespace game
