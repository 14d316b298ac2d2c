/*
 * Keeps the list of modules that come on demand and compares it with the files on the device. At
 * the start it picks the newest readable list, deletes what belongs to an older one, and then lets
 * the downloads look at what is here. The later questions, whether a file exists, whether a module
 * is complete or whole, are answered from list_ and the two folders, the update's and the one for
 * downloads. s1() has to run before the rest, as it sets those folders.
 */
#include "app/game/gameFlow/update/GameHDRes.h"

#include "app/common/developer.h"
#include "app/common/gameMessageManager.h"
#include "app/common/localized/i18n.h"
#include "app/common/tabMachine/g_t.h"
#include "app/game/gameFlow/SvrConfig.h"
#include "app/game/gameFlow/sdk/FirebaseCrashlytics.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/draw/Pictures.h"
#include "engine/files/Codes.h"
#include "engine/files/FileUtils.h"
#include "engine/files/InstalledUpdate.h"
#include "engine/files/Json.h"
#include "engine/files/localSettingRead.h"
#include "engine/media/DeviceFacts.h"
#include "engine/net/JobSystem.h"
#include "engine/node/Director.h"

#include <chrono>
#include <set>

namespace game {

GameHDRes *gGameHDRes = nullptr;
using UpdateDef::HDResType;

// Seconds of the wall clock, which may jump when the device's time is set.
double downloadClock()
{
	return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

namespace {

constexpr const char *baseList = "hdpackage.json"; // came with the game
// Set when the list has changed and cleared at the end of verifyAllFiles(), so a check that was
// broken off is made again.
constexpr const char *verifyFlag = "hdres_verify_flag-bool";
constexpr int filesAFrame = 32;

bool isSheet(const std::string &path)
{
	return path.ends_with(".plist");
}
std::string stemOf(const std::string &path)
{
	return path.substr(0, path.rfind('.'));
}

void tell(Context &c, const char *flowName, const Value &cfg = {})
{
	c.upwardNotify(Value::table({{"name", "LOGIN_FLOW"}, {"flowName", flowName}, {"cfg", cfg}}));
}

bool isSet(const char *key)
{
	return localSettings().getItem(key).toBool();
}

std::string verifyLog()
{
	return files().writablePath() + "hdresverify.log";
}

} // namespace

HDResMgr *gHDResMgr()
{
	return hasDirector() ? &director().pictures().hd() : nullptr;
}

// The two queues decide, and these callbacks do the work in flows of this context. An archive
// counts as here when its unpacked files are, even if the archive itself is not.
GameHDRes::GameHDRes()
	: downloads_({.isHere =
					  [this](const HDModule &module) {
						  return isFileExist(module.path) || (module.isArchive() && isModuleDownloaded(module.module));
					  },
				  .start = [this](HDModule &module) { call("HDDownFile", flow(this, &GameHDRes::downJobItem, &module)); },
				  .wake = [this] { wake(); },
				  .changed = [] { send("MESSAGE_TEST_HDRESCHANGE"); },
				  .clock = downloadClock}),
	  unzips_({.start = [this](HDModule &module) { call("HDUnzipFile", flow(this, &GameHDRes::unzipItem, &module)); },
			   .changed = [] { send("MESSAGE_TEST_HDRESCHANGE"); },
			   .clock = downloadClock})
{
}

GameHDRes::ListFile GameHDRes::getNewestList()
{
	ListFile newest{files().writablePath() + "updatePackage/hdpackage.json", {}};
	newest.content = readList(newest.path);
	// The content may be empty here too; listOf() then gives a list of version "0", which counts
	// as none.
	return newest.content ? newest : ListFile{baseList, readList(baseList)};
}

std::string GameHDRes::getPlatform()
{
	return device().isDesktop() ? "android" : device().platform;
}

void GameHDRes::s1()
{
	const std::string &own = files().writablePath();
	updatePath = own + "updatePackage";
	wPackagePath = own + "hdPackage";
	hdJsonUrl = updatePath + "/hdpackage.json";
	lastJsonUrl = wPackagePath + "/last_hdpackage.json";
	isLogOn = developer::isBuild() && device().isDesktop();
	isReuseCurl = localSettings().getItem("Game:hdres_reusecurl-integer") == 1;
	jobs().setIsHDThreadReuseCurl(isReuseCurl);
	jobs().initHDThreadPool(2);
	updateHDThreads();
}

void GameHDRes::updateHDThreads()
{
	constexpr int threads = 6;
	// Adds just the difference: with 2 threads counted it asks for 4 more, with 6 for none.
	jobs().addHDThreadPool(threads - jobs().getHDThreadCount());
}

void GameHDRes::setEnableHighSpeed(bool isEnableHighSpeed_)
{
	if (std::exchange(isEnableHighSpeed, isEnableHighSpeed_) != isEnableHighSpeed_)
		updateHDThreads();
}

// --- the start

Tab GameHDRes::tabInitHDRes(bool)
{
	return Tab{{"s1",
				[this](Context &c) {
					tell(c, "HDResInit");
					// Marked before the work, so a second run skips start() but still sends the
					// message in "final".
					if (!std::exchange(isInit, true))
						start(c);
				}},
			   {"final", [] { send("MESSAGE_HD_RES_INIT_OVER"); }}};
}

// The order matters: the list is read first, then outdated files are deleted, and last the
// downloads check what is here, so that they don't count a file that is about to go. Without a
// usable list it ends early and initSuccess stays false.
void GameHDRes::start(Context &c)
{
	resUrl = gSvrConfig->resProductAddr;
	list_ = listOf(getNewestList());
	if (list_.content["platform"] == "pc") // a developer's
		for (const char *closed :
			 {"gamehdres_local_test-bool", "gamehdres_preparebattleres_close-bool", "gamehdres_autodownload_close-bool"})
			localSettings().setItem(closed, true);
	tell(c, "HDPackageLoadOver");
	files().makeFolder(wPackagePath);
	// The list that came with the game has to exist even when an update's list is used.
	if (!list_ || !files().isFileExist(baseList)) {
		log("there is no list of what comes on demand");
		list_ = {};
		return;
	}
	tell(c, "HDResVerifier");
	verifyHDResVersion();
	tell(c, "HDResStartLoop");
	initSuccess = true;
	gHDResMgr()->addResEventListener(*this, [this](auto &eventName, auto &param) { onCppResEvent(eventName, param); });
	gHDResMgr()->damaged = [](auto &path, auto &name) {
		auto *picture = gHDResMgr()->find(name);
		FirebaseCrashlytics::getInstance().allSet(
			format("[DEBUG] texture is nil, frameName: %s, texResPath: %s, isPlistRes: %s, resPath: %s",
				   {name, path, picture && picture->isInSheet ? "true" : "false", files().fullPath(path)}));
	};
	downloads_.check();
}

// --- lists

Value GameHDRes::readList(const std::string &path)
{
	static std::pair<size_t, Value> last; // the engine's pictures and this read the same one at the start
	std::string text = files().read(path);
	if (text.empty())
		return {};
	// The cache goes by the text, not by the path, so two equal files share one decoded value. A
	// text that was refused is remembered as nothing, and reading it again at once gives nothing
	// without a second report.
	if (size_t hash = std::hash<std::string>()(text); std::exchange(last.first, hash) == hash)
		return last.second;
	auto decoded = Json::decode(text);
	last.second = {};
	// A missing version reads as "0" and is refused, since List takes "0" to mean that there is no
	// list.
	if (decoded && decoded.value["modules"].isList() && decoded.value["version"].toText("0") != "0")
		return last.second = decoded.value;
	reportTrouble(path + " is no list of modules: " + decoded.error);
	return {};
}

GameHDRes::List GameHDRes::listOf(const ListFile &file)
{
	List list;
	if (!file.content)
		return list;
	list.content = file.content;
	list.version = file.content["version"].toText();
	list.md5 = file.content["md5"].toText();
	list.path = file.path;
	for (const Value &item : file.content["modules"].items()) {
		auto module = fromRecord<HDModule>(item);
		if (!item["priority"].isNumber()) {
			// The module is kept in spite of the report, with -1 as its priority.
			module.priority = -1;
			reportTrouble("what comes on demand: " + module.module + ": error:priority not a number");
		}
		add(list, std::move(module));
	}
	return list;
}

// Paths become those of files that are written and deleted, so none may lead out of the folder.
void GameHDRes::add(List &list, HDModule module)
{
	auto isSafe = [](const HDFile &file) {
		return FileUtils::isSafeName(file.path) && (file.imgPath.empty() || FileUtils::isSafeName(file.imgPath));
	};
	// A module that is neither an archive nor has files of its own is a single file, so it becomes
	// its own only entry. Later code can then go through the files without asking for the kind.
	if (!module.isArchive() && module.files.empty())
		module.files = {module};
	if (!isSafe(module) || !std::all_of(module.files.begin(), module.files.end(), isSafe) ||
		(module.isArchive() && module.files.empty())) {
		reportTrouble("what comes on demand: module " + module.module + " is left out, its files can't be used");
		return;
	}
	module.downPriority = module.priority;
	for (auto &file : module.files) {
		// Each file carries its module's name, by which getModuleItemByFilePath() finds the way
		// back. If two modules name the same path, the later one takes the entry.
		file.module = module.module;
		file.resStrategy = module.resStrategy;
		module.hasSpine |= file.resType == HDResType::SpineData || file.resType == HDResType::SpineTexture;
		list.files[file.path] = file;
	}
	if (module.isArchive())
		list.archives[module.path] = module;
	list.byPath[module.path] = module.module;
	// Comes last because it moves the module away, and the lines above still read it.
	list.modules[module.module] = std::move(module);
}

const HDFile *GameHDRes::List::find(const std::string &file) const
{
	auto found = files.find(file);
	return found == files.end() ? nullptr : &found->second;
}

// --- files that a newer list has made useless

void GameHDRes::verifyHDResVersion()
{
	List last = listOf({lastJsonUrl, readList(lastJsonUrl)});
	bool isSame = last && last.version == list_.version && last.md5 == list_.md5;
	if (last && !isSame)
		localSettings().setItem(verifyFlag, true);
	delUpdatePackageRes(last);
	if (isSame)
		return;
	removeStale(last);
	if (auto copied = files().copy(list_.path, lastJsonUrl); !copied)
		reportTrouble(copied.error);
}

// Files that a former update has brought, and that this list knows in another form. A sheet goes with its picture.
void GameHDRes::delUpdatePackageRes(const List &last)
{
	auto record = [this](const std::string &line) { log(recordLog_.emplace_back(line)); };
	// When no former list is here, the one that came with the game stands in for it.
	if (list_.md5 == (last ? last.md5 : readList(baseList)["md5"].toText())) {
		record("新旧hdpackageMD5相同, 不进行UpdatePackage资源删除");
		return;
	}
	record("新旧hdpackageMD5不相同, 删除UpdatePackage目录下md5与hdpackage不相同的资源");
	std::string folder = updatePath + "/res/";
	std::set<std::string> gone;
	std::vector<std::string> sheets, removed;
	auto remove = [&](const std::string &path) {
		files().remove(folder + path);
		removed.push_back(path);
		record("删除更新包资源:" + folder + path);
	};
	for (auto &entry : files().listAll(folder)) {
		const HDFile *file = entry.isFolder ? nullptr : list_.find(entry.name);
		// Stays: what the new list doesn't name, what the former list already knew, and what has
		// the right digest. A file that can't be read has no digest, so it doesn't match and goes.
		if (!file || last.find(entry.name) || md5File(folder + entry.name) == file->md5)
			continue;
		if (isSheet(entry.name)) {
			// Sheets wait until all pictures are judged, because a sheet may be listed before its
			// picture. If "ui/a.png" is deleted, "ui/a" is noted and "ui/a.plist" follows; if the
			// picture stays, so does the sheet, even with another digest.
			sheets.push_back(entry.name);
		} else {
			remove(entry.name);
			gone.insert(stemOf(entry.name));
		}
	}
	for (auto &sheet : sheets)
		if (gone.contains(stemOf(sheet)))
			remove(sheet);
	InstalledUpdate().forget(removed); // else the next start would take it for damaged
}

// A file stays when both lists know it with the same digest. With no former list nothing passes,
// and the folder is emptied but for the copy of the list.
void GameHDRes::removeStale(const List &last) const
{
	for (auto &entry : files().listAll(wPackagePath))
		if (!entry.isFolder && entry.name != "last_hdpackage.json" && !isUpToDate(last, entry.name))
			removeFile(entry.name);
}

// The lists' digests are compared; the file itself is read only when the former list had none.
bool GameHDRes::isUpToDate(const List &last, const std::string &path) const
{
	auto isSame = [&](const HDFile &now, const HDFile &former) {
		return now.md5 == (former.md5.empty() ? md5File(wPackagePath + "/" + path).value_or("") : former.md5);
	};
	const HDFile *now = list_.find(path), *former = last.find(path);
	if (now && former)
		return isSame(*now, *former);
	// Archives are looked up apart from plain files. A path that was a file in one list and is an
	// archive in the other matches in neither way and counts as outdated.
	auto archive = list_.archives.find(path), formerArchive = last.archives.find(path);
	return archive != list_.archives.end() && formerArchive != last.archives.end() &&
		   isSame(archive->second, formerArchive->second);
}

void GameHDRes::removeFile(const std::string &path) const
{
	// A path that the list doesn't know is deleted alone; a sheet that it knows takes the picture
	// named in imgPath with it.
	const HDFile *file = list_.find(path);
	for (const std::string &name : {path, file && isSheet(path) ? file->imgPath : ""})
		if (!name.empty())
			if (auto removed = files().remove(wPackagePath + "/" + name); !removed)
				reportTrouble(removed.error);
}

// --- is everything whole?

Tab GameHDRes::tabVerifyAllFiles()
{
	return flow(this, &GameHDRes::verifyAllFiles);
}

Flow<> GameHDRes::verifyAllFiles(Context &c)
{
	if (!isSet(verifyFlag) && !isSet("hdres_verify_flag_cheat-bool"))
		co_return;
	// The names are gathered beforehand, since testFile() deletes files on the way.
	std::vector<std::string> paths;
	for (auto &entry : files().listAll(wPackagePath))
		if (!entry.isFolder)
			paths.push_back(entry.name);
	for (size_t i = 0; i < paths.size();) {
		testFile(paths[i++]);
		if (i % filesAFrame != 0)
			continue;
		// Of 80 files, 40 percent is told after 32 and 80 after 64, each time with a frame's
		// pause; the rest ends in the 100 below.
		Value cfg = Value::table({{"pro", 100 * i / paths.size()}, {"tip", i18n(333061)}});
		tell(c, "HDResVerify", cfg);
		co_await g_t::skipFrames(1);
	}
	Value cfg = Value::table({{"pro", 100}, {"tip", i18n(333062)}});
	tell(c, "HDResVerify", cfg);
	co_await g_t::skipFrames(1);

	// Cleared only now that all files are tested. The log lies on disk, so lines from a check that
	// was broken off are passed on here as well.
	localSettings().setItem(verifyFlag, false);
	for (auto &line : files().readLines(verifyLog()))
		FirebaseCrashlytics::getInstance().log(line);
	files().remove(verifyLog());
}

bool GameHDRes::testFile(const std::string &path) const
{
	const HDFile *file = list_.find(path);
	std::string digest = file ? md5File(wPackagePath + "/" + path).value_or("") : "";
	// Files unknown to the list, archives among them, pass untested. One that can't be read has an
	// empty digest and fails unless the list's is empty too.
	if (!file || digest == file->md5)
		return true;
	removeFile(path);
	files().append(verifyLog(),
				   format("高清资源验证(MD5不一致), 文件名: %s, 配置MD5: %s, 文件MD5: %s\n", {path, file->md5, digest}));
	return false;
}

GameHDRes::VarifyFileCode GameHDRes::varifyFile(const std::string &filePath, const std::string &filemd5,
												bool isRemoveWhenMd5Error)
{
	if (!files().isFileExist(filePath))
		return FILE_NOT_EXIST;
	// Without a digest to compare, being there is enough; isFileExist() relies on this and reads
	// no contents.
	if (filemd5.empty() || md5File(filePath) == filemd5)
		return FILE_OK;
	if (isRemoveWhenMd5Error)
		files().remove(filePath);
	return FILE_MD5_ERROR;
}

// --- what is here

const HDModule *GameHDRes::getModuleInfo(const std::string &resModule) const
{
	auto found = list_.modules.find(resModule);
	return found == list_.modules.end() ? nullptr : &found->second;
}

HDModule *GameHDRes::moduleOf(const std::string &resModule)
{
	auto found = list_.modules.find(resModule);
	return found == list_.modules.end() ? nullptr : &found->second;
}

const HDModule *GameHDRes::getModuleItemByPath(const std::string &modulePath) const
{
	auto found = list_.byPath.find(modulePath);
	return found == list_.byPath.end() ? nullptr : getModuleInfo(found->second);
}

const HDModule *GameHDRes::getModuleItemByFilePath(const std::string &filePath) const
{
	const HDFile *file = list_.find(filePath);
	return file ? getModuleInfo(file->module) : nullptr;
}

// The pointers lead into list_.modules. Adding to a map doesn't move its entries, but they end
// when list_ is assigned anew.
HDModules GameHDRes::getDownJobAllModuleList()
{
	HDModules all;
	for (auto &[name, module] : list_.modules)
		all.push_back(&module);
	return all;
}

bool GameHDRes::isFileExist(const std::string &path) const
{
	return varifyFile(updatePath + "/res/" + path) == FILE_OK || varifyFile(wPackagePath + "/" + path) == FILE_OK;
}

bool GameHDRes::isModuleDownloaded(const std::string &resModule) const
{
	const HDModule *module = getModuleInfo(resModule);
	// A module that the list doesn't know counts as downloaded, while isModuleFileDownloaded()
	// says no to it. That one asks for the file that is fetched, which for an archive is the
	// archive and not its contents.
	return !module ||
		   std::all_of(module->files.begin(), module->files.end(), [this](auto &file) { return isFileExist(file.path); });
}

bool GameHDRes::isModuleFileDownloaded(const std::string &resModule) const
{
	const HDModule *module = getModuleInfo(resModule);
	return module && isFileExist(module->path);
}

// Reads each file in the download folder and compares digests; copies in the update's folder are
// not considered. Unknown modules and those without files fail.
bool GameHDRes::verifyModuleFiles(const std::string &resModule) const
{
	const HDModule *module = getModuleInfo(resModule);
	return module && !module->files.empty() &&
		   std::all_of(module->files.begin(), module->files.end(), [&](auto &file) { return isFileWhole(*module, file); });
}

bool GameHDRes::isFileWhole(const HDModule &module, const HDFile &file) const
{
	std::string path = wPackagePath + "/" + file.path;
	// If "a/b.png" is missing, "a/b.png.HD" is tested against the same digest, so an archive's
	// contents can be checked before they get their final names.
	if (module.isArchive() && !files().isFileExist(path))
		path += ".HD"; // as it comes out of the archive
	auto digest = md5File(path);
	if (!digest) {
		log("what comes on demand: " + module.module + " lacks " + file.path);
		return false;
	}
	if (*digest == file.md5)
		return true;
	std::string line = format("高清资源模块md5校验失败: 模块名: %s, 文件名: %s, 文件md5: %s, 配置md5: %s",
							  {module.module, file.path, *digest, file.md5});
	log(line);
	FirebaseCrashlytics::getInstance().allSet(line);
	return false;
}

void GameHDRes::removeMoudleFile(const std::string &resModule) const
{
	// Removes what was fetched; the files unpacked from an archive stay.
	if (const HDModule *module = getModuleInfo(resModule))
		removeFile(module->path);
}

void GameHDRes::dumpInfo() const
{
	for (auto &path : {wPackagePath, hdJsonUrl, std::string(baseList), lastJsonUrl})
		log("on demand: " + path + " " + files().fullPath(path));
	log("on demand: " + resUrl + (getIsLocalSpriteAsync() ? "" : ", pictures are painted when they are asked for"));
}

bool GameHDRes::getIsLocalSpriteAsync()
{
	return director().pictures().isPaintedBeside();
}

} // namespace game
