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
	ZadaDShowMsgTip(format("hardwareCurrency:%d, HDRes:maxThreadNum: %d, isEnableHighSpeed:%s",
						   {JobSystem::getHardwareConcurrency(), jobs().getHDThreadCount(),
							gGameHDRes && gGameHDRes->getEnableHighSpeed() ? "true" : "false"}));
}

// All there is, with the box that tells a player that he has to wait, and one for developers at the end.
void fetchAll()
{
	std::vector<std::string> modules;
	for (HDModule *module : gGameHDRes->getDownJobAllModuleList())
		modules.push_back(module->module);
	gGameHDRes->downloadModules(modules, {.showView = true, .queueType = UpdateDef::HDQueueType::Battle, .isShowDownInfo = true});
}

// All lists of what comes, in the log.
void dumpLists()
{
	gGameHDRes->setIsLogOn(true);
	gGameHDRes->dumpInfo();
	gGameHDRes->dumpJobs();
	gGameHDRes->dumpAutoDownJobs();
	gGameHDRes->dumpDownLoadedJobs();
	const HDDownloads &downloads = gGameHDRes->downloads();
	log(format("figures: one comes %s, one is next %s",
			   {downloads.hasSpineInDownLoadingList(), downloads.hasSpineInPrepareList(1)}));
	HDModules archives = gGameHDRes->unzips().unzipPrepareJobList;
	HDUnzips::sort(archives);
	for (HDModule *archive : archives)
		log(format("waits to be unpacked: %s, %d", {archive->module, archive->zipPriority}));
	ZadaDShowMsgTip("已打印到日志");
}

// As if a module came, to see what a screen does meanwhile.
void pretend()
{
	gUIContext->call("testDownload", flow([](Context &c) -> Flow<> {
						 Value param = Value::table({{"testFlag", "2"}});
						 Value ret = co_await c.call("s1", gGameHDRes->tabTestDownloadModules("city", param));
						 ZadaDShowMsgTip("模块下载结束: " + ret["moduleName"].toText());
					 }));
}

Switch highSpeed()
{
	return {[] { return gGameHDRes && gGameHDRes->getEnableHighSpeed(); },
			[](bool isOn) {
				if (gGameHDRes)
					gGameHDRes->setEnableHighSpeed(isOn);
				tellThreads();
			}};
}

Switch downloading()
{
	return {[] { return gGameHDRes && !gGameHDRes->isPaused(); },
			[](bool isOn) {
				if (!gGameHDRes)
					return;
				isOn ? gGameHDRes->resume() : gGameHDRes->pause();
				gGameHDRes->checkWifiAutoDown(); // which also wakes what waits
			}};
}

// What the older way of downloads has, and its next step: the first press begins it.
void stepOlder()
{
	if (!gGameHDRes->bgAssets.isInit)
		ZadaDInitHDResManager();
	VellHDResDownloadByWIFIManager();
	ZadaDShowMsgTip(format("WiFi: %s, bg_view_1: %s, 1: %s",
						   {gGameHDRes->bgAssets.isWiFi, ZadaDHasActivieyBg("bg_view_1"), ZadaDIsFileExistByKey("1")}));
}

Press withDownloads(void (*act)())
{
	return does([act] {
		if (gGameHDRes)
			act();
	});
}

const CheatGroup group{CheatGroup::programmers, 33, "测试下载", [] {
						   return std::vector<CheatButton>{
							   {"测试下载", withDownloads(cancelWait)},
							   {"打印下载线程数量", does(tellThreads)},
							   stateButton("高速下载", highSpeed(), "开启", "关闭"),
							   {"打印下载列表", withDownloads(dumpLists)},
							   {"模拟模块下载", withDownloads(pretend)},
							   {"旧版后台资源", withDownloads(stepOlder)},
							   {"清除旧版后台资源", withDownloads(ZadaDCleanHDResManager)},
							   {"资源下载view", withDownloads(fetchAll)},
							   {"停止下载view", withDownloads([] { gGameHDRes->stopDownloadWithView(); })},
							   stateButton("全部下载", downloading(), "开启", "暂停"),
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
