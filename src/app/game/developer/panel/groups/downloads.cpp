#include "app/common/ui/msgTip.h"
#include "app/game/developer/panel/cheatButtons.h"
#include "app/game/gameFlow/UIContext.h"
#include "app/game/gameFlow/update/GameHDRes.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/net/JobSystem.h"

// What comes on demand, fetched by hand.
namespace game::developer {

namespace {

// Asks for a module and waits for it no longer: it comes all the same.
void cancelWait()
{
	constexpr const char *flowName = "tabDownModule1";
	gUIContext->call(flowName, flow([](Context &c) -> Flow<> {
						 std::string module = "avatarFull35_down";
						 co_await c.call("t2", gGameHDRes->tabDownResByModule(module));
						 log("模块下载完成---------:" + module);
					 }));
	gUIContext->stop(flowName);
}

void tellThreads()
{
	ZadaDShowMsgTip(
		format("hardwareCurrency:%d, HDRes:maxThreadNum: %d", {JobSystem::getHardwareConcurrency(), jobs().getHDThreadCount()}));
}

// All there is, with the box that tells a player that he has to wait, and one for developers at the end.
void fetchAll()
{
	std::vector<std::string> modules;
	for (HDModule *module : gGameHDRes->getDownJobAllModuleList())
		modules.push_back(module->module);
	gGameHDRes->downloadModules(modules, {.showView = true, .queueType = UpdateDef::HDQueueType::Battle, .isShowDownInfo = true});
}

Press withDownloads(void (*act)())
{
	return does([act] {
		if (gGameHDRes)
			act();
	});
}

const CheatGroup group{CheatGroup::programmers, 33, "测试下载", [] {
						   return std::vector<CheatButton>{{"测试下载", withDownloads(cancelWait)},
														   {"打印下载线程数量", does(tellThreads)},
														   {"资源下载view", withDownloads(fetchAll)},
														   {"测试散图下载", opensTip("testResDownReplace")},
														   {"测试Plist下载", opensTip("testPlistResDownReplace")},
														   {"测试Plist下载2", opensTip("testPlistResDownReplace2")},
														   {"测试pvrPlist下载3", opensTip("testPlistResDownReplace3")},
														   {"测试pkmPlist下载4", opensTip("testPlistResDownReplace4")},
														   {"测试Spine下载", opensTip("testSpineResDownReplace")},
														   {"断点续传", opensBox("testDownloader")}};
					   }};

} // namespace

} // namespace game::developer
