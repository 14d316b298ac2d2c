/*
 * Reads the local and the host's hdpackage.json into the same form, and turns such a list into
 * tables of digests for comparing. A fetch removes the old copy, lets a job write the new one to
 * the same place and reads what is there, so the file tells of success, not the job's result.
 */
#include "app/game/developer/downloads/remoteList.h"

#include "app/game/gameFlow/SvrConfig.h"
#include "app/game/gameFlow/update/GameHDRes.h"
#include "app/game/gameFlow/update/JobMgr.h"
#include "engine/base/Format.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"

namespace game::developer {

namespace {

// Three outcomes: no file gives an empty path, an empty or broken file a path with content of
// nothing, a good one both.
ModuleList listAt(const std::string &path)
{
	std::string text = files().read(path);
	auto decoded = Json::decode(text);
	return {files().isFileExist(path) ? path : "", decoded && !text.empty() ? decoded.value : Value()};
}

Flow<ModuleList> fetch(Context &c, Value version)
{
	// Otherwise a failed download would leave the old file to be read as the new one.
	files().remove(remoteListFile());
	Value args = Value::table({{"downUrl", remoteListAddress(version)}, {"downSize", 0}, {"fileWritePath", remoteListFile()}});
	co_await c.call("job", JobMgr::tabJob("DownFile", args));
	co_return listAt(remoteListFile());
}

} // namespace

ModuleList localModuleList()
{
	// A list brought by an update goes before the installed one.
	std::string updated = files().writablePath() + "updatePackage/hdpackage.json";
	return listAt(files().isFileExist(updated) ? updated : files().fullPath("hdpackage.json"));
}

std::string remoteListAddress(const Value &version)
{
	return format(gSvrConfig->resProductAddr, {GameHDRes::getPlatform(), version, "hdpackage.json"});
}

std::string remoteListFile()
{
	return files().writablePath() + "updateTest/remoteHDPackage.json";
}

TabOf<ModuleList> tabFetchRemoteList(const Value &version)
{
	return flow([version](Context &c) { return fetch(c, version); });
}

Digests::Digests(const Value &list)
{
	for (const Value &module : list["modules"].items()) {
		modules.set(module["module"], module["md5"]);
		// A module's own path is entered among the files, with the module's md5.
		files.set(module["path"], module["md5"]);
		for (const Value &file : module["files"].items())
			files.set(file["path"], file["md5"]);
	}
}

std::vector<std::string> linesOf(const std::string &file)
{
	return files().readLines(files().writablePath() + file);
}

} // namespace game::developer
