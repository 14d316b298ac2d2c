/*
 * Fetches background pictures that are listed but not yet on the disk, one at a time, and tells
 * which are there. initData() fills the list, and each otherDownloadStep() hands at most one
 * missing file to gJobMgr, whose end event frees the manager for the next. What is there is looked
 * up on the disk each time and not remembered. Most free functions below work on the one manager
 * in gGameHDRes and do nothing, or say false, until ZadaDInitHDResManager() has finished.
 */
#include "app/game/gameFlow/update/BgAssets.h"

#include "app/constdef/JobDef.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"
#include "app/game/gameFlow/update/GameHDRes.h"
#include "app/game/gameFlow/update/JobMgr.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/files/Codes.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"
#include "engine/media/DeviceFacts.h"

namespace game {

namespace {

constexpr const char *singles = "singleTextures/";

// A single "a.png" becomes "singleTextures/a.png"; others keep their name.
std::string pathOf(const std::string &name, bool isSingle)
{
	return (isSingle ? singles : "") + name;
}

} // namespace

// Address and folder are put straight before the path, so both need a slash at their end. Calling
// it again replaces the list and gives each file its full attempts back.
void BgAssetsManager::initData(const std::string &address, const std::string &storageFolder, const std::string &listName,
							   const std::string &deleteListPath, int attempts)
{
	address_ = address;
	folder_ = storageFolder;
	assets_.clear();
	// An asset without an md5, or with a name that isSafeName() refuses, isn't listed and so never
	// downloaded. Of two with the same key the later one stays.
	for (const Value &asset : Json::decode(files().read(listName)).value["assets"].items())
		if (std::string path = pathOf(asset["name"].toText(), asset["isSingle"].toBool());
			FileUtils::isSafeName(path) && !asset["md5"].toText().empty())
			assets_[asset["key"].toText()] = {path, asset["md5"].toText(), asset["size"].toWhole(), attempts};
	for (const Value &asset : Json::decode(files().read(deleteListPath)).value["assets"].items())
		if (std::string path = pathOf(asset["name"].toText(), asset["isSingle"].toBool()); FileUtils::isSafeName(path))
			files().remove(folder_ + path);
}

bool BgAssetsManager::isFileExistByFileName(const std::string &name, bool isSingle) const
{
	return FileUtils::isSafeName(name) && files().isFileExist(folder_ + pathOf(name, isSingle));
}

bool BgAssetsManager::isFileExistByKey(const std::string &key) const
{
	auto asset = assets_.find(key);
	return asset != assets_.end() && files().isFileExist(folder_ + asset->second.path);
}

void BgAssetsManager::tell(const char *state, const Asset &asset) const
{
	if (listener_)
		listener_(state, asset.path);
}

void BgAssetsManager::otherDownloadStep()
{
	// Takes the first in the order of the keys. A file that fails is therefore tried again by the
	// next steps until its attempts are used up, and only then comes the one after it.
	auto missing = std::find_if(assets_.begin(), assets_.end(), [this](auto &entry) {
		return entry.second.attempts > 0 && !files().isFileExist(folder_ + entry.second.path);
	});
	if (isBusy_ || missing == assets_.end())
		return;
	isBusy_ = true;
	Asset &asset = missing->second;
	// Counted before the job starts, so an aborted download uses up an attempt too.
	asset.attempts--;
	tell("begin", asset);
	Value args = Value::table({{"downUrl", address_ + asset.path},
							   {"downSize", asset.size},
							   {"downMd5", asset.md5},
							   {"fileWritePath", folder_ + asset.path}});
	// Holds a copy of the asset, since initData() may clear the list while the job runs. The life
	// is checked before this is touched, as the manager may be gone by then.
	auto hear = [this, asset, life = life()](int64_t, const std::string &event, const Value &response) {
		if (event != JobDef::JOB_EVENT_STOP && event != JobDef::JOB_EVENT_ABORT)
			return;
		if (life.expired())
			return;
		// Freed before the listener is told, so that it can start the next step from within its
		// call.
		isBusy_ = false;
		tell(response["code"] == JobDef::JobCode::SUCCESS ? "success" : "fail", asset);
	};
	gJobMgr->start("DownFile", args, hear);
}

void BgAssetsManager::clean()
{
	// The list and the attempts left stay as they are, so later steps may fetch the files again.
	files().removeFolder(folder_);
	files().purgeCachedEntries();
}

// --- by their older names

void ZadaDInitHDResManager()
{
	if (!gGameHDRes)
		return;
	VellDHDResManager &state = gGameHDRes->bgAssets;
	// Keeps begun() at null until the new data is complete.
	state.isInit = false;
	const std::string &platform = device().platform;
	Value addresses =
		Json::decode(files().read("settings/bgAssets.json")).value; // {ar, other, test}, each with a slash at its end
	bool isArabic = gSDKMgr->getChannel() == "ar";
	// For Android in the "ar" channel this ends as the ar address with "hd_res/res/android/"; a
	// beta or desktop build takes the test address instead, with "mev/hd_res/res/" and the
	// platform.
	std::string address = addresses[isArabic ? "ar" : "other"].toText() + "hd_res/res/";
	if (gSDKMgr->isBeta() || device().isDesktop())
		address = addresses["test"].toText() + (isArabic ? "mev" : "tal") + "/hd_res/res/" + platform + "/";
	else
		address += platform + "/";
	// On Android in the "ar" channel the list is "bgResource_android_MEV.data". Each file gets 3
	// attempts.
	state.manager.initData(address, files().writablePath() + BgAssetsManager::storage,
						   format("bgResource_%s_%s.data", {platform, isArabic ? "MEV" : "TAL"}),
						   files().writablePath() + "updatePackage/res/bgResource_" + platform + "_delete.data", 3);
	state.manager.setListener([](auto &told, auto &fileName) { log("state : " + told + " fileName : " + fileName); });
	// The download step goes by this stored answer and doesn't ask the network itself. Without
	// gGameSDK it counts as no Wi-Fi.
	state.isWiFi = gGameSDK && gGameSDK->getNetworkStatus() == ZVKPexSDKEnum::AFNetworkReachabilityStatus::ReachableViaWiFi;
	state.isInit = true;
}

static BgAssetsManager *begun()
{
	return gGameHDRes && gGameHDRes->bgAssets.isInit ? &gGameHDRes->bgAssets.manager : nullptr;
}

std::pair<std::string, bool> ZadaDIsFileExistByFileName(const std::string &fileName, bool isSingle)
{
	auto *manager = begun();
	return {fileName, manager && manager->isFileExistByFileName(fileName, isSingle)};
}

bool ZadaDIsFileExistByKey(const std::string &key)
{
	auto *manager = begun();
	return manager && manager->isFileExistByKey(key);
}

// One call starts one file at most, so it has to be called again and again to get them all.
void VellHDResDownloadByWIFIManager()
{
	if (auto *manager = begun(); manager && gGameHDRes->bgAssets.isWiFi)
		manager->otherDownloadStep();
}

void ZadaDCleanHDResManager()
{
	if (auto *manager = begun())
		manager->clean();
}

// "bg1" is looked for as "bg1.pkm" on Android and as "bg1.png" elsewhere.
bool ZadaDHasActivieyBg(const std::string &imgName)
{
	return ZadaDHasBg(imgName + (device().platform == "android" ? ".pkm" : ".png"));
}

// Goes by the disk alone, so it also works before the init, but it sees only single textures.
bool ZadaDHasBg(const std::string &imgName)
{
	return FileUtils::isSafeName(imgName) &&
		   files().isFileExist(files().writablePath() + BgAssetsManager::storage + singles + imgName);
}

} // namespace game
