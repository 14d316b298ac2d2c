/*
 * Brings the files of a module onto the device and into their place. Requests go to the queues
 * downloads_ and unzips_, for which downJobItem() and unzipItem() carry out one job each through
 * JobMgr and report back with finished(). On the asking side downResByModule() leads: download()
 * puts a handler into the module's event map, waits for the answer, has an archive unpacked, tests
 * the files and renames them last. A full disk holds the queue until waitForRoom() finds space
 * again. The rest starts and pauses the background downloads and prints the queues for developers.
 */
#include "app/common/gameMessageManager.h"
#include "app/common/localized/i18n.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/JobDef.h"
#include "app/game/gameFlow/SvrConfig.h"
#include "app/game/gameFlow/mgr/ResMgr.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "app/game/gameFlow/update/GameHDRes.h"
#include "app/game/gameFlow/update/JobMgr.h"
#include "engine/base/AtEnd.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/files/Codes.h"
#include "engine/files/FileUtils.h"
#include "engine/files/localSettingRead.h"
#include "engine/media/DeviceFacts.h"

#include <chrono>

// How the files of a module come: fetched, unpacked, tested and put in their place.
namespace game {

using namespace UpdateDef;

namespace {

constexpr const char *suffix = ".HD"; // of what has come out of an archive and hasn't been tested yet

constexpr int64_t enoughRoom = 64; // megabytes that stay free: what the game writes of its own is worth more

// Ends a wait when either event comes, and tells whether it was the good one.
template <class Waiting> auto hearsOneOf(const char *good, const char *bad, bool &isGood, const Waiting &waiting)
{
	// The handler keeps a reference to isGood, so it must be taken out of the event map before
	// that variable goes; the callers do so with AtEnd. Other events, such as progress, pass it
	// by.
	return [good, bad, &isGood, waiting](const std::string &eventName, const Value &) {
		if (eventName != good && eventName != bad)
			return;
		// Set before the stop, because the one who waits reads it as soon as he goes on.
		isGood = eventName == good;
		waiting->stop();
	};
}

Value resultOf(const std::string &module, bool isSuccess)
{
	return Value::table({{"isSuccess", isSuccess}, {"moduleName", module}});
}

} // namespace

// --- the queue's side

void GameHDRes::wake()
{
	// The check runs from a timer and not inside the caller, who can finish his own changes first.
	after(0, [this] { downloads_.check(); });
}

Flow<> GameHDRes::downJobItem(Context &c, HDModule *module)
{
	Value ended = co_await c.call("file", flow(this, &GameHDRes::hdDownFile, module));
	bool isSuccess = ended["code"] == JobDef::JobCode::SUCCESS;
	if (isSuccess && module->eventMap.empty()) // it came by itself, or too late for who asked: what is shown changes all the same
		call("DownAndUpdateResByModule", tabDownAndUpdateResByModule(module->module, HDResPriority::Silent));
	// An answer without an error code of its own counts as a network error.
	downloads_.finished(*module, isSuccess, isSuccess ? 0 : ended["downErrorCode"].toInt(DownLoaderErrorType::NETWORK));
	if (downloads_.isFull())
		tellFull();
}

Flow<Value> GameHDRes::hdDownFile(Context &c, HDModule *module)
{
	std::string path = wPackagePath + "/" + module->path;
	// A file that is here and matches its MD5 needs no job. The frame's wait keeps this flow from
	// ending in the same frame in which the queue started it.
	if (varifyFile(path, module->md5, true) == FILE_OK) {
		co_await g_t::skipFrames(1);
		co_return Value::table({{"code", JobDef::JobCode::SUCCESS}});
	}
	int64_t free = device().freeDisk(wPackagePath); // 0: nobody can tell, so it is tried
	// Twice the size, since an archive lies beside its contents until they have their names. A
	// module of 100 MB needs 64 + 200 = 264 MB free.
	if (free && free < enoughRoom + 2 * module->fileSize / 1024 / 1024) {
		co_await g_t::skipFrames(1);
		co_return Value::table({{"code", JobDef::JobCode::ERROR}, {"downErrorCode", DownLoaderErrorType::INSUFFICIENT_MEMORY}});
	}
	module->downStartTime = downloadClock();
	Value args = Value::table({{"downUrl", format(resUrl, {getPlatform(), getVersion(), module->path})},
							   {"downSize", module->fileSize},
							   {"downMd5", module->md5},
							   {"downVersion", getVersion()},
							   {"fileWritePath", path},
							   {"path", module->path},
							   {"module", module->module}});
	// s1 starts the job under the name s2, whose last event lands in "ret"; s2_event hears the
	// events before it, and s3 hands out the response when the job has ended.
	Tab steps{{"s1", [=](Context &job) { job.call("s2", JobMgr::tabJob("HDDownFile", args), {"ret"}); }},
			  {"s2_event",
			   [=](Context &, const Value &message) {
				   // Messages that aren't from a job are left to others.
				   if (message["event"] != JobDef::JOB_EVENT)
					   return false;
				   if (message["eventName"] == JobDef::JOB_EVENT_PROGRESS) {
					   // Progress is noted in the module and passed on to everyone who waits for
					   // it in eventMap.
					   module->downProgressTime = downloadClock();
					   module->downProgress = message["response"]["progress"].toWhole();
					   tellAll(module->eventMap, DownEvent::Progress, message["response"]);
				   }
				   return true;
			   }},
			  {"s3", [](Context &job) { job.output(job.v["ret"]["response"]); }}};
	Value ended = co_await c.call("steps", TabOf<Value>(steps));
	// After a failure nothing stays under the path, so the next try doesn't meet a broken file.
	if (ended["code"] == JobDef::JobCode::SUCCESS)
		module->downFinishTime = downloadClock();
	else
		files().remove(path);
	co_await g_t::skipFrames(1);
	co_return ended;
}

// Once, until there is room again.
void GameHDRes::tellFull()
{
	// The flow "room" lives as long as the space is lacking, and so it also marks that the player
	// has been told.
	if (hasSub("room"))
		return;
	ZadaDShowMsgTip(i18nt(841004));
	call("room", flow(this, &GameHDRes::waitForRoom));
}

Flow<> GameHDRes::waitForRoom(Context &)
{
	// Compares with the space at the start: if 100 MB were free, it goes on at 164. Until then it
	// looks every 10 seconds.
	int64_t before = device().freeDisk(wPackagePath);
	do
		co_await g_t::delay(10);
	while (device().freeDisk(wPackagePath) < before + enoughRoom);
	downloads_.setIsFull(false);
}

void GameHDRes::reqDownResByPath(const std::string &path, int hdResPriority, const HDEventPair &pair)
{
	const HDModule *module = getModuleItemByPath(path);
	// Whoever waits hears of the failure at once, or he would wait for an event that can't come.
	if (!module) {
		reportTrouble("nobody can fetch " + path + ": it stands in no list");
		pair.cb(DownEvent::Failed, {});
		return;
	}
	reqDownResByModule(module->module, hdResPriority, pair);
}

void GameHDRes::reqDownResByModule(const std::string &resModule, int hdResPriority, const HDEventPair &pair)
{
	if (HDModule *module = moduleOf(resModule))
		downloads_.request(*module, hdResPriority, pair);
	else
		reportTrouble("nobody can fetch the module " + resModule + ": it stands in no list");
}

void GameHDRes::removeResEvent(const std::string &path, int id)
{
	// The look-up by path gives a const module; moduleOf() gives the same one for changing.
	if (const HDModule *module = getModuleItemByPath(path))
		moduleOf(module->module)->eventMap.erase(id);
}

// --- unpacking

Flow<> GameHDRes::unzipItem(Context &c, HDModule *module)
{
	Value args = Value::table({{"zipFileName", module->path}, {"fileWritePath", wPackagePath + "/"}});
	bool isFull = false;
	Tab steps{{"s1", [=](Context &job) { job.call("s2", JobMgr::tabJob("HDUnzipFile", args), {"ret"}); }},
			  {"s2_event",
			   [&isFull](Context &, const Value &message) {
				   // Gathered with |=, so that a later event doesn't wipe out the note that the
				   // disk was full.
				   isFull |= message["eventName"] == JobDef::JOB_EVENT_ERROR &&
							 message["response"]["errorCode"] == UnzipErrorType::insufficientMemory;
				   return message["event"] == JobDef::JOB_EVENT;
			   }},
			  {"s3", [](Context &job) { job.output(job.v["ret"]["response"]); }}};
	Value ended = co_await c.call("steps", TabOf<Value>(steps));
	if (isFull) {
		downloads_.setIsFull(true);
		tellFull();
	}
	// The order matters: finished() notes the failure first, and the line after it puts the status
	// back, so that a full disk doesn't count against the archive.
	unzips_.finished(*module, ended["code"] == JobDef::JobCode::SUCCESS);
	if (isFull)
		module->unzipStatus = HDUnzipStatus::Normal; // it can be unpacked when there is room again
}

Flow<bool> GameHDRes::unzip(Context &c, HDModule *module, int hdResPriority)
{
	// A negative priority means that none has been set; one that is there stays.
	if (module->hdResPriority < 0)
		module->hdResPriority = hdResPriority;
	if (module->unzipStatus == HDUnzipStatus::UnzipSuccess) // and yet its files aren't here
		module->unzipStatus = HDUnzipStatus::Normal;
	bool isSuccess = false;
	int id = getNewEventID();
	AtEnd over{[module, id] { module->unzipEventMap.erase(id); }};
	// This wait has no end of its own. It begins before the request, because the handler needs its
	// context to stop it.
	auto answer = c.call("answer", g_t::tabError());
	auto hear = hearsOneOf(HDUnzipEvent::UnzipSuccess, HDUnzipEvent::UnzipError, isSuccess, answer.context);
	unzips_.request(*module, {id, hear});
	co_await answer;
	co_return isSuccess;
}

// The same as verifyModuleFiles(), a few files a frame.
Flow<bool> GameHDRes::isWhole(Context &, HDModule *module)
{
	using Clock = std::chrono::steady_clock;
	// The time is looked at after each file, so one large file can take longer. With files of 3 ms
	// each, the second brings it to 6 ms and the next waits for another frame.
	constexpr auto most = std::chrono::milliseconds(4);
	auto began = Clock::now();
	for (const HDFile &file : module->files) {
		if (!isFileWhole(*module, file))
			co_return false;
		if (Clock::now() - began < most)
			continue;
		co_await g_t::skipFrames(1);
		began = Clock::now();
	}
	// A module without files never counts as whole.
	co_return !module->files.empty();
}

// What an archive held gets its names when all of it is here; the archive isn't needed any more.
bool GameHDRes::checkAndRenameResModule(const HDModule &module) const
{
	auto isUnpacked = [&](const HDFile &file) { return files().isFileExist(wPackagePath + "/" + file.path + suffix); };
	// When not all files lie there with the suffix, nothing is renamed and that is no failure: the
	// module may have had its names before.
	if (!std::all_of(module.files.begin(), module.files.end(), isUnpacked))
		return true;
	for (const HDFile &file : module.files) {
		std::string path = wPackagePath + "/" + file.path;
		// The first failure ends it. Files renamed before keep their names, and the archive stays.
		if (auto renamed = files().rename(path + suffix, path); !renamed) {
			reportTrouble(renamed.error);
			return false;
		}
	}
	// Goes last, when every file has its name, since until then it is the source to unpack from
	// again.
	files().remove(wPackagePath + "/" + module.path);
	return true;
}

// Files that aren't what the list says go. Tells whether the one that is fetched was such a one: then it can come anew.
bool GameHDRes::dropDamaged(HDModule &module) const
{
	// Only a wrong MD5 counts here; an archive that is missing gives another result and no second
	// try.
	bool isDropped = varifyFile(wPackagePath + "/" + module.path, module.md5, true) == FILE_MD5_ERROR;
	// Both names are tested, as a file may have been renamed already or still carry the suffix.
	for (const HDFile &file : module.files)
		for (const std::string &path : {file.path, file.path + suffix})
			varifyFile(wPackagePath + "/" + path, file.md5, true);
	// Without this the module would still count as unpacked, although its archive has gone.
	if (isDropped)
		module.unzipStatus = HDUnzipStatus::Normal;
	return isDropped;
}

// --- a module

TabOf<Value> GameHDRes::tabDownResByModule(std::string resModule, int hdResPriority)
{
	return flow(this, &GameHDRes::downResByModule, std::move(resModule), hdResPriority);
}

Flow<Value> GameHDRes::downResByModule(Context &c, std::string resModule, int hdResPriority)
{
	// A module that is already here succeeds without a download, and before initSuccess nothing is
	// fetched and the answer is a failure. Either way the message at the end goes out.
	HDModule *module = moduleOf(resModule);
	bool isSuccess = initSuccess && isModuleDownloaded(resModule);
	if (initSuccess && !isSuccess) {
		resetFailModulesToNormal({resModule});
		downLoadingModuleMap.insert(resModule);
		// The flow may be cut off while the whole object is going. The token from life() tells
		// whether the map still exists.
		AtEnd over{[this, resModule, alive = life()] {
			if (!alive.expired())
				downLoadingModuleMap.erase(resModule);
		}};
		bool isLocal = localSettings().getItem("gamehdres_local_test-bool").toBool();
		auto way = isLocal ? flow(this, &GameHDRes::copyLocal, module) : flow(this, &GameHDRes::download, module, hdResPriority);
		isSuccess = co_await c.call("files", way);
		// One more try at most, and only if a damaged archive was found and dropped; a new
		// download can mend that, but not a missing network.
		if (!isSuccess && !isLocal && dropDamaged(*module)) // it had lain here
			isSuccess = co_await c.call("files", way);
	}
	co_await g_t::skipFrames(1);
	// What the file cache knew of these paths is out of date, after a failure too, as
	// dropDamaged() may have removed files. It happens before the messages, so that those who hear
	// them look at the disk anew.
	if (module)
		for (const HDFile &file : module->files)
			files().removeEntryFromFileCache(file.path);
	if (isSuccess) {
		send("MESSAGE_HD_RES_DOWNLOAD_COUNT_SUM");
	} else if (module) {
		// The files count as unchecked again, so that they can be asked for another time.
		for (const HDFile &file : module->files)
			gHDResMgr()->setIsResChecked(file.path, false);
	}
	send("MESSAGE_HD_RES_DOWNLOAD_OVER", {{"moduleName", resModule}, {"result", isSuccess}});
	co_return resultOf(resModule, isSuccess);
}

Flow<bool> GameHDRes::download(Context &c, HDModule *module, int hdResPriority)
{
	// Each step runs only if the one before it went well: the file has come, it is unpacked, it is
	// tested, and then it gets its names. Testing before renaming keeps untested contents from
	// standing under a name the game reads.
	bool isHere = false;
	int id = getNewEventID();
	AtEnd over{[module, id] { module->eventMap.erase(id); }};
	auto answer = c.call("answer", g_t::tabError());
	auto hear = hearsOneOf(DownEvent::Success, DownEvent::Failed, isHere, answer.context);
	downloads_.request(*module, hdResPriority, {id, hear});
	co_await answer;
	// An archive whose files are all in place isn't unpacked again.
	if (isHere && module->isArchive() && !isModuleDownloaded(module->module))
		isHere = co_await c.call("unzip", flow(this, &GameHDRes::unzip, module, hdResPriority));
	if (isHere)
		isHere = co_await c.call("test", flow(this, &GameHDRes::isWhole, module));
	co_return isHere && (!module->isArchive() || checkAndRenameResModule(*module));
}

// For developers: the files lie on the device already, in the folder "res_common".
Flow<bool> GameHDRes::copyLocal(Context &, HDModule *module)
{
	std::string from = files().writablePath() + "res_common/";
	// All are looked for before the first is copied, so a missing one leaves the module untouched.
	for (const HDFile &file : module->files)
		if (!files().isFileExist(from + file.path))
			co_return false;
	co_await g_t::delay(GAME_HD_RES_TEST_TIME);
	for (const HDFile &file : module->files)
		files().copy(from + file.path, wPackagePath + "/" + file.path);
	co_return true;
}

void GameHDRes::resetFailModulesToNormal(const std::vector<std::string> &modules)
{
	// Only failed modules are reset; those waiting or loading go on undisturbed. Taking the name
	// out of mapDownAndUpdate lets onCppResEvent() start the module again.
	for (auto &name : modules)
		if (HDModule *module = moduleOf(name); module && module->downStatus == DownStatus::DownloadFailed) {
			downloads_.reset(*module);
			mapDownAndUpdate.erase(name);
		}
}

TabOf<Value> GameHDRes::tabDownResByPath(std::string path, int hdResPriority)
{
	return flow(this, &GameHDRes::downResByPath, std::move(path), hdResPriority);
}

// Waits just until the file has been fetched: it neither unpacks nor tests, which
// downResByModule() does. The module's name stays empty in the answer.
Flow<Value> GameHDRes::downResByPath(Context &c, std::string path, int hdResPriority)
{
	if (!initSuccess)
		co_return resultOf({}, false);
	if (isFileExist(path)) {
		co_await g_t::skipFrames(1);
		co_return resultOf({}, true);
	}
	bool isHere = false;
	int id = getNewEventID();
	AtEnd over{[this, path, id, alive = life()] {
		if (!alive.expired())
			removeResEvent(path, id);
	}};
	auto answer = c.call("answer", g_t::tabError());
	// Acts like hearsOneOf(), with the result set before the stop.
	auto hear = [&isHere, context = answer.context](const std::string &eventName, const Value &) {
		if (eventName != DownEvent::Success && eventName != DownEvent::Failed)
			return;
		isHere = eventName == DownEvent::Success;
		context->stop();
	};
	reqDownResByPath(path, hdResPriority, {id, hear});
	co_await answer;
	co_return resultOf({}, isHere);
}

// --- in the background

void GameHDRes::prepareAutoDownFiles()
{
	// The list is made once, and later calls do nothing.
	if (std::exchange(isAutoListMade, true))
		return;
	// A module whose file has been fetched counts as loaded even if it isn't unpacked yet. Of the
	// others, those marked for it and still in the state Normal join the queue, so a failed one
	// isn't added.
	for (HDModule *module : getDownJobAllModuleList())
		if (isModuleFileDownloaded(module->module) || isModuleDownloaded(module->module))
			downloads_.alreadyDownLoadedJobList.push_back(module);
		else if (module->autoDownload == 1 && module->downStatus == DownStatus::Normal)
			downloads_.add(*module);
	// Sorted once, after all have been added.
	downloads_.sortAutoList();
	send("MESSAGE_TEST_HDRESCHANGE");
}

Tab GameHDRes::tabStartAutoHDRes()
{
	return Tab{{"s1", [this] {
					prepareAutoDownFiles();
					prepareBattleDownloadResSilence();
					pauseAutoDown(); // unless the next line finds that it may run
					checkWifiAutoDown();
				}}};
}

void GameHDRes::resumeAutoDown()
{
	// Three things keep the background quiet: a list that isn't ready, the local switch, and a
	// server setting LOWD_PACKAGE other than 1.
	if (!initSuccess || localSettings().getItem("gamehdres_autodownload_close-bool").toBool() || gSvrConfig->LOWD_PACKAGE != 1)
		return;
	if (gResMgr && gResMgr->isLowDevice()) // which never shows what would come
		return;
	// The pause ends before wake(), so that the check it brings finds the queue free to run.
	downloads_.setIsAutoPaused(false);
	wake();
}

void GameHDRes::checkWifiAutoDown()
{
	// Without the SDK nobody knows the network, and then it counts as not being on WiFi.
	if (gGameSDK && gGameSDK->getNetworkStatus() == ZVKPexSDKEnum::AFNetworkReachabilityStatus::ReachableViaWiFi)
		resumeAutoDown();
	else
		pauseAutoDown();
}

// --- for developers

void GameHDRes::printHDMsg(const std::string &line) const
{
	// The codes colour the line purple on black in a terminal and put the colours back behind it.
	if (isLogOn)
		log("\033[35;40m" + line + "\033[0m");
}

void GameHDRes::dumpList(const char *name, const HDModules &jobs, bool isNumbered) const
{
	printHDMsg("--------------------" + std::string(name) + " --------begin");
	// Jobs are numbered from 1. The reqIndex is added for the lists that ask for it, those loading
	// and those waiting.
	for (size_t i = 0; i < jobs.size(); i++) {
		const HDModule &job = *jobs[i];
		printHDMsg(format("job(%d): downPriority=%d, priority=%d, module = %s, path=%s, downStatus=%s\n, autoDownload = %d, "
						  "queueType = %s",
						  {i + 1, job.downPriority, job.priority, job.module, job.path,
						   std::string(DownStatusv2k(job.downStatus)), job.autoDownload, HDQueueTypeStrMap[job.queueType]}) +
				   (isNumbered ? ", reqIndex = " + std::to_string(job.reqIndex) : ""));
	}
	printHDMsg("--------------------" + std::string(name) + " --------end");
}

void GameHDRes::dumpDownLoadingJobs() const
{
	dumpList("downLoadingJobList", downloads_.downLoadingJobList, true);
}
void GameHDRes::dumpDownPrepareJobs() const
{
	dumpList("downPrepareJobList", downloads_.downPrepareJobList, true);
}
void GameHDRes::dumpAutoDownJobs() const
{
	dumpList("autoDownJobList", downloads_.autoDownJobList);
}
void GameHDRes::dumpDownFailedJobs() const
{
	dumpList("downFailedList", downloads_.downFailedList);
}
void GameHDRes::dumpDownLoadedJobs() const
{
	dumpList("downLoadedJobList", downloads_.downLoadedJobList);
}

void GameHDRes::dumpJobs() const
{
	// The short view: what loads, waits or has failed. The automatic and the finished jobs have
	// dumps of their own.
	dumpDownLoadingJobs();
	dumpDownPrepareJobs();
	dumpDownFailedJobs();
}

TabOf<Value> GameHDRes::tabTestDownloadModules(std::string modulesName, Value param)
{
	// Fetches nothing: it waits a random time and then reports success. If randomWhole() gives 4,
	// flag "1" waits 5 + 4 = 9 seconds, flag "2" 1 + 4 = 5, and any other 3 + 4 = 7, without the
	// first log line.
	return flow([modulesName, flag = param["testFlag"].toText()](Context &) -> Flow<Value> {
		bool isFirst = flag == "1";
		int least = isFirst ? 5 : flag == "2" ? 1 : 3, seconds = least + randomWhole(1, isFirst ? 5 : 10);
		if (isFirst || flag == "2")
			log(format("tabTestDownloadModules %s: %s waits %d s", {flag, modulesName, seconds}));
		// Logged also when the flow is stopped early; "has come" appears only after the full wait.
		AtEnd over{[modulesName] { log("tabTestDownloadModules: " + modulesName + " ends"); }};
		co_await g_t::delay(seconds);
		log("tabTestDownloadModules: " + modulesName + " has come");
		co_return resultOf(modulesName, true);
	});
}

Tab GameHDRes::verifyHdpakcageJson()
{
	return g_t::tabError();
}

} // namespace game
