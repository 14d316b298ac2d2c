/*
 * Answers the SDK's update calls about the large file beside the game, on Android and nowhere
 * else. addStore registers the handlers; the path and md5 wanted are read from the newest list
 * whenever a call needs them. A download runs as a "DownFile" job, whose events fetch translates
 * into SDK events and a final answer for the same session.
 */
#include "app/constdef/JobDef.h"
#include "app/constdef/UpdateDef.h"
#include "app/game/gameFlow/SvrConfig.h"
#include "app/game/gameFlow/sdk/MethodName.h"
#include "app/game/gameFlow/sdk/ZVKPexSDKEnum.h"
#include "app/game/gameFlow/sdk/ZVKPexToSDK.h"
#include "app/game/gameFlow/update/GameHDRes.h"
#include "app/game/gameFlow/update/JobMgr.h"
#include "engine/base/Format.h"
#include "engine/files/Codes.h"
#include "engine/files/FileUtils.h"
#include "engine/media/DeviceFacts.h"

// What Android's store does for a large file beside the game: here it comes from the host of the finer art, whose list names it
// as "expansion" {path, md5, fileSize}.
namespace game::developer {

namespace {

using Response = ZVKPexToSDK::Response;
using ZVKPexSDKEnum::UpdateCallBackAction;
using ZVKPexSDKEnum::UpdateResultCode;

// The check, the download and the path given to the SDK all use this one place, so they can't
// disagree.
std::string filePath()
{
	return files().writablePath() + "obb/main.obb";
}

Value fileWanted()
{
	return GameHDRes::getNewestList().content["expansion"];
}

// Returns once the job is started. The session is copied into hear, while sdk is held by reference
// and must outlive the job.
void fetch(ZVKPexToSDK &sdk, ZVKPexToSDK::Session session)
{
	Value wanted = fileWanted(),
		  args = Value::table({{"downUrl", format(gSvrConfig->resProductAddr, {GameHDRes::getPlatform(), "obb", wanted["path"]})},
							   {"downSize", wanted["fileSize"]},
							   {"downMd5", wanted["md5"]},
							   {"fileWritePath", filePath()}});
	auto hear = [&sdk, session](int64_t, const std::string &event, const Value &response) {
		if (event == JobDef::JOB_EVENT_PROGRESS) {
			// Progress goes out as an event and leaves the session unanswered.
			sdk.event(session, Value::table({{"action", UpdateCallBackAction::progress},
											 {"resultCode", UpdateResultCode::obbDownloadProgress},
											 {"progress", response["progress"]},
											 {"total", response["total"]}}));
		} else if (event != JobDef::JOB_EVENT_ERROR) {
			// Success is tested first; the download error code matters only after a failure, where
			// lack of space gets a code of its own and the rest become obbDownloadFail.
			int code = response["code"] == JobDef::JobCode::SUCCESS ? UpdateResultCode::success
					   : response["downErrorCode"] == UpdateDef::DownLoaderErrorType::INSUFFICIENT_MEMORY
						   ? UpdateResultCode::memoryNotEnough
						   : UpdateResultCode::obbDownloadFail;
			// The result goes out twice with the same code, first as an event and then as the
			// answer to the call.
			sdk.event(session, Value::table({{"action", UpdateCallBackAction::result}, {"resultCode", code}}));
			sdk.answer(session, Value::table({{"resultCode", code}}));
		}
	};
	gJobMgr->start("DownFile", args, hear);
}

void addStore(ZVKPexToSDK &sdk)
{
	// On other platforms the call is refused and answer isn't run, so no job starts there. answer
	// is copied into the handler, which outlives this function.
	auto onAndroid = [&sdk](const char *method, std::function<Value(ZVKPexToSDK::Session session)> answer) {
		sdk.add(method, [answer](auto session, auto &) {
			return device().platform == "android" ? Response{.data = answer(session)} : Response{ZVKPexToSDK::refused};
		});
	};
	onAndroid(MethodName_Update_init, [&sdk](auto session) -> Value {
		sdk.event(session, Value::table({{"action", UpdateCallBackAction::initResult}}));
		return {};
	});
	// True means that the file on disk differs from the listed one.
	onAndroid(MethodName_Update_checkOBB, [](auto) -> Value { return md5File(filePath()) != fileWanted()["md5"].toText(); });
	onAndroid(MethodName_Update_getObbFilePath, [](auto) -> Value { return filePath(); });
	// The empty value returned here isn't the outcome, which comes later through hear.
	onAndroid(MethodName_Update_checkAndDownloadOBB, [&sdk](auto session) -> Value {
		fetch(sdk, session);
		return {};
	});
}
const DesktopPart store{addStore};

} // namespace

} // namespace game::developer
