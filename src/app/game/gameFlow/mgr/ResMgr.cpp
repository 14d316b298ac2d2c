/*
 * Judges once from the total memory whether the machine is weak, and hangs two functions into the
 * UI manager, which can then ask for the shortage and have resources freed. During battles a child
 * flow makes the same check at intervals. Both ways end in free().
 */
#include "app/game/gameFlow/mgr/ResMgr.h"

#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/constValue.h"
#include "app/game/gameFlow/gamePlay.h"
#include "engine/base/Log.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/textureFacts.h"
#include "engine/media/Audio.h"
#include "engine/media/DeviceFacts.h"
#include "engine/node/Director.h"

namespace game {

ResMgr *gResMgr = nullptr;

namespace {

const Manager<ResMgr> resMgrEntry{"ResMgr", Stage::BEFORE};

constexpr int64_t lowMemory = 2048, littleLeft = 256; // MB

} // namespace

void ResMgr::s1()
{
	gUIMgr->isShortOfMemory = [] { return gResMgr && gResMgr->isNeedFreeMemory(); };
	gUIMgr->freeResources = [] {
		// With true, free() doesn't call back into the UI manager, which is the one asking here.
		if (gResMgr)
			gResMgr->free(true);
	};
}

void ResMgr::initDeviceInfo()
{
	int64_t total = device().totalMemory();
	// A total of 0 or less doesn't make a machine weak, and neither does exactly 2048.
	isLow_ = total > 0 && total < lowMemory;
	gUIMgr->isWeakDevice = isLow_;
	director().pictures().hd().setIsUsed(!isLow_); // it has no room for finer pictures
}

bool ResMgr::isNeedFreeMemory() const
{
	// Both must hold: a machine that isn't weak never counts as short, however little is left.
	return isLow_ && device().freeMemory() < littleLeft;
}

void ResMgr::free(bool ignoreFreeUI)
{
	if (!ignoreFreeUI)
		gUIMgr->checkAndCleanNodeFromCacheNode(true);
	director().pictures().dropUnused();
	audio().freeAudio();
}

Tab ResMgr::tabFreeRes(bool ignoreFreeUI)
{
	return Tab{{"s1", [this, ignoreFreeUI] { free(ignoreFreeUI); }}};
}

void ResMgr::startWatchBattleMemory()
{
	// Stopped first, so that a second start leaves one watch running.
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

void ResMgr::setImageLODList(const std::vector<std::string> &images, bool isFine) const
{
	HDResMgr &finer = director().pictures().hd();
	for (const std::string &image : images) {
		const HDResMgr::Picture *picture = finer.find(image);
		// Skips pictures that have no finer form listed and those whose finer form is here.
		if (!picture || finer.isHere(picture->path))
			continue;
		// Marked as checked when the finer form isn't wanted; otherwise the mark is cleared before
		// the check below.
		finer.setIsResChecked(picture->path, !isFine);
		if (isFine)
			finer.check(HDResMgr::textureEvent, picture->path, image);
	}
}

void ResMgr::checkAndCreateSpriteFrameLocal(const std::vector<std::string> &frameNames) const
{
	for (const std::string &name : frameNames)
		director().pictures().frame(name);
}

int64_t ResMgr::showMemoryUsage() const
{
	int64_t used = device().usedMemory();
	log("memory: " + std::to_string(used) + " MB; textures: " + std::to_string(textureBytes() / 1024 / 1024) + " MB");
	return used;
}

} // namespace game
