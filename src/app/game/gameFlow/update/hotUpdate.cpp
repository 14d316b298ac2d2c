/*
 * Runs one small update from start to end as a coroutine: it gets a zip, by download or from a
 * developer's disk, has a job unpack it, and then records the new version. hotUpdate keeps the
 * order and calls download and runJob as sub-flows, while runJob starts a job by name and passes
 * its events upwards. Results travel as tables with a name and a response, and hasSucceeded reads
 * the code in the response to decide whether the next step runs. The version is stored only once
 * the unpacking has succeeded.
 */
#include "app/common/tabMachine/g_t.h"
#include "app/constdef/JobDef.h"
#include "app/game/gameFlow/SvrConfig.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"
#include "app/game/gameFlow/update/GameUpdate.h"
#include "app/game/gameFlow/update/JobMgr.h"
#include "engine/base/AtEnd.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/files/Codes.h"
#include "engine/files/FileUtils.h"
#include "engine/files/localSettingRead.h"

// Fetches a small update and unpacks it below the writable folder, where the next start finds it.
namespace game {

using UpdateDef::DownLoaderErrorType;

namespace {

Value over(const char *name, const Value &response)
{
	return Value::table({{"name", name}, {"response", response}});
}

Value failed(int error)
{
	return over("DOWNLOAD_OVER", Value::table({{"code", JobDef::JobCode::ERROR}, {"downErrorCode", error}}));
}

bool hasSucceeded(const Value &told)
{
	return told["response"]["code"] == JobDef::JobCode::SUCCESS;
}

// A package that a developer has laid beside the game.
bool isOwnPackage()
{
	return gSvrConfig->gDF_UpdateOnMac && !gSvrConfig->gDF_DownZipFile.empty();
}

} // namespace

// The flow works on its own clone because download sets "fileWritePath" in the table; the caller's
// table stays as it was.
TabOf<Value> GameUpdate::tabHotUpdate(Value downInfo)
{
	return flow(this, &GameUpdate::hotUpdate, downInfo.clone());
}

Flow<Value> GameUpdate::hotUpdate(Context &c, Value downInfo)
{
	// A second call during an update ends at once with an empty value, which is neither a success
	// nor an error code.
	if (onUpdating)
		co_return {};
	onUpdating = true;
	// Lowers the flag on each way out, early returns included. The guard can outlive the object,
	// so it asks the life token before it touches a member.
	AtEnd end{[this, alive = life()] {
		if (!alive.expired())
			onUpdating = false;
	}};
	for (const std::string &path : {updatePath, updatingPath})
		if (auto made = files().makeFolder(path); !made)
			reportTrouble("Error:GameUpdate:checkAndCreateDir " + path + " Failed: " + made.error);
	makeSureVersion();
	bool isOwn = isOwnPackage();
	if (!isOwn) {
		Value downloaded = co_await c.call("download", flow(this, &GameUpdate::download, downInfo));
		if (!hasSucceeded(downloaded))
			co_return downloaded;
	}

	c.upwardNotify(Value::table({{"name", "LOGIN_FLOW"}, {"flowName", "HotUpdateUnzip"}}));
	co_await g_t::delay(0.03); // the login screen shows it
	// For a downloaded package the zip's path is the "fileWritePath" that download has put into
	// the table, so this can't be built any earlier.
	Value args = Value::table({{"updatePath", updatePath},
							   {"newVersion", isOwn ? Value(gSvrConfig->gDF_DownVersion) : downInfo["downVersion"]},
							   {"curVersionManifestPath", manifestUrl},
							   {"zipFileName", isOwn ? Value(gSvrConfig->gDF_DownZipFile) : downInfo["fileWritePath"]}});
	Value response =
		co_await c.call("unzip", flow(this, &GameUpdate::runJob, std::string("UnzipFile"), std::string("UNZIP_EVENT"), args));
	Value result = over("UNZIP_OVER", response);
	if (!hasSucceeded(result))
		co_return result;
	std::string version = downInfo["downVersion"].toText();
	if (!writeVersion(version)) { // the next check would offer it again, and so for ever
		// An update that is unpacked but can't be recorded counts as failed: listeners hear of the
		// error first, then the result carries ERROR too.
		Value isFull = Value::table({{"errorCode", UpdateDef::UnzipErrorType::insufficientMemory}});
		c.upwardNotify(Value::table({{"name", "UNZIP_EVENT"}, {"jobEventName", JobDef::JOB_EVENT_ERROR}, {"response", isFull}}));
		co_return over("UNZIP_OVER", Value::table({{"code", JobDef::JobCode::ERROR}}));
	}
	// The history line takes the old version from GAME_VERSION, so it comes before the assignment.
	// Swapped, a step from 1.11.001 to 1.11.002 would be logged as "1.11.002->1.11.002".
	writeHistory(downInfo);
	GAME_VERSION = version;
	co_return result;
}

Flow<Value> GameUpdate::download(Context &c, Value downInfo)
{
	std::string digest = downInfo["downMd5"].toText();
	// Just 32 lower-case hex digits pass. An empty digest fails by its length, and one in capitals
	// is turned away as well.
	if (digest.size() != 32 || digest.find_first_not_of("0123456789abcdef") != digest.npos) // it becomes a file's name
		co_return failed(DownLoaderErrorType::FILE_MD5_ERROR);
	std::string path = updatingPath + "/" + digest + ".zip";
	// Set before the look at the disk, since the unpacking needs the path whether or not anything
	// is downloaded.
	downInfo.set("fileWritePath", path);
	if (files().isFileExist(updatingPath)) // it has to be a folder
		files().remove(updatingPath);
	Value result;
	// A zip left by an earlier run is used again if its digest fits. A half-finished one has
	// another digest, so it is removed and fetched anew.
	if (md5File(path) == digest) {
		result = over("DOWNLOAD_OVER", Value::table({{"code", JobDef::JobCode::SUCCESS}}));
	} else {
		if (auto removed = files().removeFolder(path); !removed) // or whatever else lies there
			reportTrouble("Error:GameUpdate:removeFile " + path + " Failed: " + removed.error);
		result = over("DOWNLOAD_OVER", co_await c.call("job", flow(this, &GameUpdate::runJob, std::string("DownFile"),
																   std::string("DOWNLOAD_EVENT"), downInfo)));
	}
	// A success is both told upwards and returned; a failure is only returned.
	if (hasSucceeded(result))
		c.upwardNotify(result);
	co_return result;
}

// Puts out the job's response and tells its progress upwards under the name told.
Flow<Value> GameUpdate::runJob(Context &c, std::string jobName, std::string told, Value args)
{
	// s1 starts the job as s2 and has its result put into "ret", from where s3 takes the response
	// as the output of the whole.
	Tab steps{{"s1", [=](Context &job) { job.call("s2", JobMgr::tabJob(jobName, args), {"ret"}); }},
			  {"s2_event",
			   [=](Context &job, const Value &message) {
				   if (message["event"] != JobDef::JOB_EVENT)
					   return false;
				   // Of a download only the progress goes up from here, as download itself tells
				   // the success. Of other jobs each job event goes up.
				   if (jobName != "DownFile" || message["eventName"] == JobDef::JOB_EVENT_PROGRESS)
					   job.upwardNotify(Value::table(
						   {{"name", told}, {"jobEventName", message["eventName"]}, {"response", message["response"]}}));
				   return true;
			   }},
			  {"s3", [](Context &job) { job.output(job.v["ret"]["response"]); }}};
	co_return co_await c.call("steps", TabOf<Value>(steps));
}

void GameUpdate::writeHistory(const Value &downInfo) const
{
	int64_t now = std::time(nullptr);
	std::string line = format("%s->%s(%s): date: %s, hash: %s, time: %s\n",
							  {GAME_VERSION, downInfo["downVersion"], isWhite ? "white" : "prod",
							   formatDate("%Y-%m-%d %H:%M:%S", now), downInfo["downMd5"].toText(), now});
	files().append(files().writablePath() + "updateHistory.log", line);
}

void PexWillReload()
{
	log("PexWillReload");
	if (gGameSDK)
		gGameSDK->offline();
	files().purgeCachedEntries();
}

} // namespace game
