/*
 * Fetches lists of modules as batches, lets the player retry what failed, and loads ahead what the
 * next stages of the campaign need. downloadBatch() does the work: it sorts out what needs no
 * fetching, runs one flow for each module left and waits for them together, within a patience if
 * there is one. downloadAndCheck() repeats it with the failed modules while the player agrees, and
 * prepareBattle() puts a limit of 20 seconds on that. In the quiet part updateSections() appends
 * to curSectionRes, and prepareSections() works through it with lastSectionIdx as its place.
 */
#include "app/common/gameMessageManager.h"
#include "app/common/read/mainChapterRead.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/tabMachine/tabActionEx.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/battleView/BattleResUtils.h"
#include "app/game/commonView/boxes/CommonDownloadView.h"
#include "app/game/commonView/boxes/CommonMsgTip.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterBattleCtrl.h"
#include "app/game/gameFlow/update/GameHDRes.h"
#include "engine/base/AtEnd.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/files/localSettingRead.h"

#include <chrono>

// Several modules at once: before a battle, for which the player may wait a little, or quietly.
namespace game {

using namespace UpdateDef;

namespace {

double steadySeconds()
{
	return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

// A written name may carry more after an '@', which is cut off: "a@b" gives "a". Without an '@'
// find() gives npos, and the name stays whole.
std::string nameOf(const std::string &module)
{
	return module.substr(0, module.find('@'));
}

} // namespace

TabOf<Value> GameHDRes::tabDownloadModules(std::vector<std::string> modules, Batch params)
{
	return flow(this, &GameHDRes::downloadBatch, std::move(modules), params);
}

Flow<Value> GameHDRes::downloadBatch(Context &c, std::vector<std::string> modules, Batch params)
{
	// failModule begins with every module that is to be fetched and loses each one that succeeds,
	// so what is left at the end has failed or hasn't finished.
	BatchEnd end;
	double began = steadySeconds(), bytes = 0;
	for (auto &written : modules) {
		HDModule *module = moduleOf(nameOf(written));
		// Left out are unknown names, modules that are here already, those of HdTex unless
		// downloadLowdRes asks for them, and names that stood in the list before, which would
		// otherwise count twice in total.
		if (!module || isModuleDownloaded(module->module) ||
			(module->resStrategy == HDResStrategy::HdTex && !params.downloadLowdRes) ||
			std::find(end.failModule.begin(), end.failModule.end(), module->module) != end.failModule.end())
			continue;
		end.failModule.push_back(module->module);
		if (params.queueType)
			module->queueType = params.queueType;
		bytes += double(module->fileSize);
	}
	if (end.failModule.empty())
		co_return toRecord(end);
	// A module that failed in an earlier batch gets a new try; the others keep their state.
	resetFailModulesToNormal(end.failModule);
	int total = int(end.failModule.size()), finished = 0, successes = 0;
	ViewRef<CommonDownloadView> view;
	std::vector<Tab> ones;
	// The name is captured by value, since the flow erases it from the very list this loop reads.
	// The rest is captured by reference and lives in this coroutine.
	for (const std::string &name : end.failModule)
		ones.push_back(game::flow([&, name](Context &own) -> Flow<> {
			Value result = co_await own.call("module", tabDownAndUpdateResByModule(name, params.hdResPriority));
			if (result["isSuccess"].toBool()) {
				successes++;
				std::erase(end.failModule, name);
			}
			finished++;
			if (view)
				view->refreshProgress(finished, total);
		}));
	// Without a patience the second branch is a wait that doesn't end by itself, so the modules
	// alone decide when select() is over.
	Tab enough = params.patience > 0 ? g_t::delay(params.patience) : g_t::tabError();
	auto all = c.call("all", g_t::select(g_t::joinWithArray(ones), enough));
	AtEnd close{[&view] {
		if (view)
			gUIMgr->closeByName("CommonDownloadView");
	}};
	// If all has ended within the call already, there is nothing to show.
	if (params.showView && all.context->alive()) {
		view = gUIMgr->showBox<CommonDownloadView>({});
		view->setDebugInfo(end.failModule);
		view->downloadContext = all.context;
		// The numbers appear after delayTime, so a quick batch never shows them.
		c.call("count", [&, delay = params.delayTime](Context &) -> Flow<> {
			co_await g_t::delay(delay);
			if (view)
				view->showProgressLayout(finished, total);
		});
	}
	int first = co_await all;
	c.stop("count");
	// Fewer finished than begun means that the wait was cut short: of 3 modules 2 finished, so 2 <
	// 3. A failed module counts as finished.
	end.isForceStop = finished < total;
	// Branch 2 is the patience. The fresh end names no failed module, so downloadAndCheck()
	// doesn't ask the player about those still missing.
	if (first == 2) // the rest comes by itself
		end = {};
	// For example 10485760 bytes are 10 M, and in 4 seconds that makes 2.50 M/s.
	double seconds = steadySeconds() - began, megabytes = bytes / 1024 / 1024;
	std::string told = format("文件个数:%d, 下载总大小：%.2f M, , 平均速度：%.2f (M/s), 耗时: %d (s)",
							  {successes, megabytes, seconds > 0 ? megabytes / seconds : 0, int64_t(seconds)});
	log(told);
	if (params.isShowDownInfo)
		showCommonMsgTip(*this, {.msg = told, .title = "下载统计", .tipType = CommonDef::CommonTipType::Ok});
	co_return toRecord(end);
}

TabOf<bool> GameHDRes::tabDownloadAndCheckModules(std::vector<std::string> modules, Batch params)
{
	return flow(this, &GameHDRes::downloadAndCheck, std::move(modules), params);
}

Flow<bool> GameHDRes::downloadAndCheck(Context &c, std::vector<std::string> modules, Batch params)
{
	for (;;) {
		Value told = co_await c.call("download", tabDownloadModules(modules, params));
		auto end = fromRecord<BatchEnd>(told);
		// A stop by hand gives false without a question; having everything, or running out of
		// patience, gives true.
		if (end.failModule.empty() || end.isForceStop)
			co_return !end.isForceStop;
		auto view = gUIMgr->showBox<DownloadFailMsgBox>({end.failModule});
		// Runs at the end of each round, so the box is gone before the next download begins.
		AtEnd close{[&view] {
			if (view)
				gUIMgr->closeByName("DownloadFailMsgBox");
		}};
		int answer = co_await c.call("answer", g_t::select(g_t::click(view->btnDefine, true), g_t::click(view->btnCancel, true)));
		if (answer != 1)
			co_return false;
		co_await g_t::skipFrames(1);
		// The next round takes the failed modules alone. Each name came from a module that
		// moduleOf() had found, so the pointer below isn't null.
		modules = end.failModule;
		for (auto &name : modules)
			downloads_.reset(*moduleOf(name), true);
	}
}

void GameHDRes::downloadModules(const std::vector<std::string> &modules, const Batch &params)
{
	call("downloadWithView", tabDownloadModules(modules, params));
}

void GameHDRes::stopDownloadWithView()
{
	// Stops just the inner wait "all" and not the whole flow: downloadBatch() then goes on behind
	// it, closes its view and gives a result with isForceStop.
	forEachSub([](vandoContext &sub) {
		if (sub._name == "downloadWithView")
			sub.stop("all"); // it still tells how far it has come
		return false;
	});
}

void GameHDRes::prepareBattle(const std::vector<std::string> &modules, std::function<void(bool isReady)> answer)
{
	if (!gHDResMgr()->isUsed()) { // it would only cost room
		answer(true);
		return;
	}
	constexpr double patience = 20;
	// A newer battle replaces the preparation of an older one.
	stop("battle");
	call("battle", [=, this](Context &c) -> Flow<> {
		auto ready =
			tabDownloadAndCheckModules(modules, {.showView = true, .patience = patience, .queueType = HDQueueType::Battle});
		bool isReady = co_await c.call("ready", ready);
		answer(isReady);
		if (!isReady)
			co_return;
		// The answer has been given by now. What the first batch passed over, the HdTex modules,
		// follows without a view and without a limit.
		downloadModules(modules, {.queueType = HDQueueType::Battle, .downloadLowdRes = true});
		prepareBattleDownloadResSilence(); // he may have come further since the last time
	});
}

// --- the next stages of the campaign

void GameHDRes::updateSections()
{
	if (!hasCtrl<ChapterBattleCtrl>())
		return;
	auto &campaign = ctrl<ChapterBattleCtrl>();
	int chapter = campaign.getFirstCurChapter(), current = campaign.getCurPrgSection(chapter);
	// The stage he stands at and the one after it; 0 means that there is none. Entries are only
	// appended here, which keeps lastSectionIdx valid.
	for (int section : {current, mainChapterRead::getNextSectionEx(chapter, current)}) {
		bool isKnown =
			std::any_of(curSectionRes.begin(), curSectionRes.end(), [&](auto &known) { return known.section == section; });
		if (!section || isKnown)
			continue;
		auto modules = BattleResUtils::estimateResModules_PVE_Section(section);
		auto story = BattleResUtils::estimateResModules_plot(section);
		modules.insert(modules.end(), story.begin(), story.end());
		curSectionRes.push_back({section, std::move(modules)});
	}
}

void GameHDRes::prepareBattleDownloadResSilence()
{
	if (!initSuccess || !gHDResMgr()->isUsed() || localSettings().getItem("gamehdres_preparebattleres_close-bool").toBool())
		return;
	updateSections();
	// One flow is enough: while it runs, it also comes to the sections that were just added.
	if (!hasSub("prepareBattleDownloadResSilence"))
		call("prepareBattleDownloadResSilence", flow(this, &GameHDRes::prepareSections));
}

Flow<> GameHDRes::prepareSections(Context &c)
{
	// The size is read anew each time, and the index moves on after a section has ended, so a flow
	// that was stopped begins again with the same section. The list goes by value, as
	// curSectionRes may grow meanwhile.
	for (; lastSectionIdx < curSectionRes.size(); lastSectionIdx++)
		co_await c.call("section", tabDownloadModules(curSectionRes[lastSectionIdx].modules, {.downloadLowdRes = true}));
}

HDModules GameHDRes::getBattlePrepareList()
{
	HDModules jobs;
	if (!hasCtrl<ChapterBattleCtrl>())
		return jobs;
	auto &campaign = ctrl<ChapterBattleCtrl>();
	int current = campaign.getCurPrgSection(campaign.getFirstCurChapter());
	// Finds something only after updateSections() has noted the current stage; names that stand in
	// no list are left out.
	for (auto &entry : curSectionRes)
		if (entry.section == current)
			for (auto &name : entry.modules)
				if (HDModule *module = moduleOf(nameOf(name)))
					jobs.push_back(module);
	return jobs;
}

} // namespace game
