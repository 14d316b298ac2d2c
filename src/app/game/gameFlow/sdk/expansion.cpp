/*
 * Hands requests about that file to the SDK bridge and turns what the SDK reports on a download
 * into notifications for the tab above. The plain calls go straight through gPexToSDK, while the
 * tab starts the download as its child s2 and receives that child's events in s2_event. There an
 * SDK action becomes an event name, which goes upward with the arguments as they came.
 */
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "app/game/gameFlow/sdk/MethodName.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"
#include "app/game/gameFlow/sdk/ZVKLogEventEnum.h"
#include "app/game/gameFlow/sdk/ZVKPexToSDK.h"

// The large file that Android's store keeps beside the game.
namespace game {

using ZVKPexSDKEnum::UpdateCallBackAction;
using ZVKPexSDKEnum::UpdateResultCode;

Value GameSDK::checkOBB() const
{
	gSDKMgr->logEvent(ZVKLogEventEnum::Login::OBBCheck);
	return gPexToSDK->Pex2SDK(MethodName_Update_checkOBB).data;
}

void GameSDK::checkAndDownloadOBB() const
{
	gPexToSDK->Pex2SDK(MethodName_Update_checkAndDownloadOBB);
}

std::string GameSDK::getObbFilePath() const
{
	auto response = gPexToSDK->Pex2SDK(MethodName_Update_getObbFilePath);
	// A call that isn't accepted gives an empty path, whatever data came with it.
	return response.code == ZVKPexToSDK::accepted ? response.data.toText() : "";
}

Tab GameSDK::tabCheckAndDownloadOBB()
{
	auto tell = [](Context &c, const Value &message) {
		if (message["event"] != "sdk_event")
			return false;
		const Value args = message["response"]["args"];
		const char *event = nullptr;
		switch (args["action"].toInt()) {
		case UpdateCallBackAction::progress:
			// Progress with another result code gets no event name: the handler still returns
			// true, but nothing goes upward.
			event = args["resultCode"] == UpdateResultCode::obbDownloadProgress ? "obb_event_progress" : nullptr;
			break;
		case UpdateCallBackAction::result: event = "obb_event_result"; break;
		case UpdateCallBackAction::report: event = "obb_event_report"; break;
		case UpdateCallBackAction::updateInfo: event = "obb_event_updateinfo"; break;
		default: break;
		}
		if (event)
			c.upwardNotify(Value::table({{"event", event}, {"response", args}}));
		return true;
	};
	return Tab{{"s1", [](Context &c) { c.call("s2", tabSDK(MethodName_Update_checkAndDownloadOBB)); }}, {"s2_event", tell}};
}

} // namespace game
