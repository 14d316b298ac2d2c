#include "app/game/gameFlow/mgr/ResMgr.h"

#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/constValue.h"
#include "app/game/gameFlow/gamePlay.h"
#include "engine/base/Log.h"
#include "engine/draw/Pictures.h"
#include "engine/media/Audio.h"
#include "engine/node/Director.h"

#include <unistd.h>

#include <fstream>

namespace game {

ResMgr *gResMgr = nullptr;

namespace {

const Manager<ResMgr> entry{"ResMgr", Stage::BEFORE};

constexpr double lowMemory = 2048, littleLeft = 256; // MB

double megabytesOf(int pages) { return static_cast<double>(sysconf(pages)) * static_cast<double>(sysconf(_SC_PAGESIZE)) / (1 << 20); }

} // namespace

void ResMgr::s1()
{
	gUIMgr->isShortOfMemory = [] { return gResMgr && gResMgr->isNeedFreeMemory(); };
	gUIMgr->freeResources = [] {
		if (gResMgr)
			gResMgr->free(true);
	};
}

void ResMgr::initDeviceInfo()
{
	isLow_ = megabytesOf(_SC_PHYS_PAGES) < lowMemory;
	gUIMgr->isWeakDevice = isLow_;
}

bool ResMgr::isNeedFreeMemory() const { return isLow_ && megabytesOf(_SC_AVPHYS_PAGES) < littleLeft; }

void ResMgr::free(bool ignoreFreeUI)
{
	if (!ignoreFreeUI)
		gUIMgr->checkAndCleanNodeFromCacheNode(true);
	engine::director().pictures().dropUnused();
	engine::audio().freeAudio();
}

Tab ResMgr::tabFreeRes(bool ignoreFreeUI)
{
	return Tab{{"s1", [this, ignoreFreeUI] { free(ignoreFreeUI); }}};
}

void ResMgr::startWatchBattleMemory()
{
	stop("watchBattle");
	call("watchBattle", flow(this, &ResMgr::watchBattle));
}

Flow<> ResMgr::watchBattle(Context &)
{
	for (;;) {
		co_await g_t::delay(gConstValue::WATCH_IMG_MEMORY_INTERVAL);
		if (gGamePlay && gGamePlay->getIsGameplayBattle() && isNeedFreeMemory())
			free(false);
	}
}

double ResMgr::showMemoryUsage() const
{
	long all = 0, resident = 0;
	std::ifstream("/proc/self/statm") >> all >> resident;
	double used = static_cast<double>(resident) * static_cast<double>(sysconf(_SC_PAGESIZE)) / (1 << 20);
	engine::log("memory: " + std::to_string(std::lround(used)) + " MB");
	return used;
}

} // namespace game
