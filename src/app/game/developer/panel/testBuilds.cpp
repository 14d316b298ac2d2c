/*
 * Puts downloaded data in front of the game's own, or has the game update itself to a chosen small
 * version. fetch() starts a flow that downloads an archive, empties the folder, unpacks into it,
 * adds its search path and reloads; use() adds the paths of folders that are already there.
 * updateTo() checks the typed number and starts another flow, which fetches the checksum, leaves
 * an update record in the local settings and logs in again.
 */
#include "app/game/developer/panel/testBuilds.h"

#include "app/MyApp/MyApp.h"
#include "app/common/tabMachine/tabActionEx.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/gameDefines.h"
#include "app/game/developer/panel/cheatButtons.h"
#include "app/game/developer/panel/typedNumber.h"
#include "app/game/gameFlow/gameFlow.h"
#include "app/game/gameFlow/update/GameUpdate.h"
#include "app/game/gameFlow/update/JobMgr.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"
#include "engine/files/Zip.h"
#include "engine/files/localSettingRead.h"

namespace game::developer::testBuilds {

const char *const banned = "Cheat_BanUpdateByTest-bool";

namespace {

bool isUsed(const std::string &folder) // from now on
{
	std::string data = files().writablePath() + folder + "/res/";
	// A folder without "res" isn't added, and the callers then skip the reload.
	if (!files().isDirectoryExist(data))
		return false;
	files().addSearchPath(data, true);
	// Lookups remembered from before could still lead to the old files, so they are dropped once
	// the path is added.
	files().purgeCachedEntries();
	return true;
}

void makeEmpty(const std::string &folder)
{
	log("清除指定目录:" + files().writablePath() + folder);
	if (FileResult removed = files().removeFolder(files().writablePath() + folder); !removed)
		log(removed.error);
	files().makeFolder(files().writablePath() + folder);
	files().purgeCachedEntries();
}

// The strings are taken by value because the coroutine goes on after co_await, when a caller's
// strings may be gone.
Flow<> fetchTree(Context &c, std::string url, std::string folder)
{
	std::string archive = files().writablePath() + folder + ".zip", target = files().writablePath() + folder;
	Value args = Value::table({{"downUrl", url}, {"fileWritePath", archive}});
	Value answer = co_await c.call("job", JobMgr::tabJob("DownFile", args));
	if (const Value response = answer["response"]; response["code"] != 0) {
		ZadaDShowMsgTip("下载失败: " + response["downErrorCode"].toText());
		co_return;
	}
	// Emptied only after the download has succeeded, so a failed one leaves the earlier data in
	// place.
	makeEmpty(folder);
	FileResult unpacked = Zip(archive).unpack(target); // takes no name that leads out of the folder
	files().remove(archive);
	ZadaDShowMsgTip(unpacked ? "更新完成" : "解压失败: " + unpacked.error);
	if (unpacked && isUsed(folder))
		gApp->callReloadPex4Dev();
}

Flow<> fetchVersion(Context &c, std::string address, std::string version)
{
	Value answer = co_await c.call("digest", g_t::tabHttpGet(address + ".md5"));
	std::string digest = answer["response"].toText().substr(0, 32);
	// The answer must start with 32 lowercase hex digits. An error page or a short answer fails
	// here, before any setting is written.
	if (digest.size() != 32 || digest.find_first_not_of("0123456789abcdef") != digest.npos) {
		ZadaDShowMsgTip("没有这个更新包，或没有它的校验码");
		co_return;
	}
	Value record = Value::table({{"client_ip", developerValue("whiteDevice")},
								 {"content", "这个是作弊指定的更新包"},
								 {"country", ""},
								 {"data", Value::table({{"url", address}, {"burl", address}, {"size", "0"}, {"md5", digest}})},
								 {"isSwitch", 0},
								 {"v", version},
								 {"whitelist", true}});
	localSettings().setItem("cheat_custom_update_version-string", Json::encode(record));
	localSettings().setItem("cheat_custom_update_flag-bool", true);
	// If a login is already under way, no second one is started.
	if (!gGameFlowContext->isOnWayToLogin())
		gGameFlowContext->call("CheatUpdate", gGameFlowContext->tabReLogin());
}

} // namespace

void use()
{
	for (const char *folder : {gReplaceType::version, gReplaceType::person})
		if (isUsed(folder))
			gApp->callReloadPex4Dev(false);
}

void fetch(const std::string &url, const std::string &folder)
{
	localSettings().setItem(banned, true);
	log("url = " + url);
	// Ends an earlier download first, so that two flows don't write the same archive.
	gGameFlowContext->stop("fetchTestBuild");
	gGameFlowContext->call("fetchTestBuild", flow([=](Context &c) { return fetchTree(c, url, folder); }));
}

void clear(const std::string &folder)
{
	makeEmpty(folder);
	gApp->callReloadPex4Dev();
}

void updateTo(const std::string &smallVersion, const std::string &platform)
{
	const std::string &current = gGameUpdate->GAME_VERSION;
	size_t point = current.rfind('.');
	auto wanted = numberIn<int>(smallVersion);
	if (!wanted || point == current.npos)
		return ZadaDShowMsgTip("输入的版本号不规范!");
	// With 1.4.7 as the current version and 9 typed, base is 1.4 and own is 7. The archive is then
	// 7_9.zip in the folder 1.4, and the new version is 1.4.9.
	std::string base = current.substr(0, point), own = current.substr(point + 1);
	if (*wanted <= Value(own).toInt()) // the same one would be refused
		return ZadaDShowMsgTip("输入不能比当前版本号小");
	std::string address = developerValue("whiteUpdates") + "/" + platform + "/" + base + "/" + own + "_" + smallVersion + ".zip",
				version = base + "." + smallVersion;
	gGameFlowContext->call("customUpdate", flow([=](Context &c) { return fetchVersion(c, address, version); }));
}

} // namespace game::developer::testBuilds
