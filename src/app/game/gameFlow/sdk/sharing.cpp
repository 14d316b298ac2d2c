/*
 * Asks the SDK to share something or to grant access, and reads which access the player has given.
 * Requests that must wait return a Tab built by answered, which passes the SDK's later answer to a
 * function; apart from the chat, that function turns it into a message for the game. The state
 * getters ask at once through allowed and return a plain number.
 */
#include "app/common/gameMessageManager.h"
#include "app/common/localized/i18n.h"
#include "app/common/tabMachine/Flow.h"
#include "app/common/ui/msgTip.h"
#include "app/common/util/display.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "app/game/gameFlow/sdk/MethodName.h"
#include "app/game/gameFlow/sdk/ZVKPexToSDK.h"
#include "engine/base/Log.h"
#include "engine/media/DeviceFacts.h"

// What the maker's SDK does for others to see, and what the player has allowed it.
namespace game {

using ZVKPexSDKEnum::ZanvikPushAuthorizationStatus;
using ZVKPexSDKEnum::ZanvikShareResult;

namespace {

// One call whose answer somebody hears. Without an answer nobody is called.
Tab answered(std::string method, Value args, std::function<void(const Value &args)> told)
{
	// The closure owns method, args and told, because the Tab is run after this function has
	// returned.
	return flow([method = std::move(method), args = std::move(args), told = std::move(told)](Context &c) -> Flow<> {
		Value answer = co_await c.call("call", GameSDK::tabSDK(method, args));
		if (answer)
			told(answer["args"]);
	});
}

// The message is only a beginning: a true value under the granted key sends
// "MESSAGE_SDK_ACCESS_AUDIO_SUCCESS", for example, and a false one the same with "_FAIL".
Tab permission(const char *method, const char *granted, const std::string &message)
{
	return answered(method, {},
					[granted, message](const Value &args) { send(message + (args[granted].toBool() ? "_SUCCESS" : "_FAIL")); });
}

void tellShared(int result, int shareType)
{
	log("shared: " + std::to_string(result) + ", kind " + std::to_string(shareType));
	auto tell = [shareType](const char *how) {
		send(std::string("MESSAGE_SDK_SHARE_WITH_PLATFORM_") + how, {{"shareType", shareType}});
	};
	// Listeners hear three outcomes only, so every kind of failure is folded into FAIL; the exact
	// number is found in the log alone.
	switch (result) {
	case ZanvikShareResult::Success:
		// Successful shares alone are counted in the statistics. The answer may come when there is
		// no gGameSDK, and the message must go out even then.
		if (gGameSDK)
			gGameSDK->reportShare();
		return tell("SUCCESS");
	case ZanvikShareResult::Cancel: return tell("CANCEL");
	case ZanvikShareResult::Fail:
	case ZanvikShareResult::Uninstalled:
	case ZanvikShareResult::IsLowerDevice:
	case ZanvikShareResult::IncompleteParameter:
	case ZanvikShareResult::NotSupportParameter:
	case ZanvikShareResult::NotPlatformParameter: return tell("FAIL");
	// A result that is none of the above sends no message, so a listener can't count on getting
	// one.
	default: return;
	}
}

// NotDetermined is returned on Android without a call, and elsewhere when the SDK doesn't accept
// the question. The album, audio and notification getters share this fallback, so they too return
// the push status's number for it.
int allowed(const char *method) // an Android phone asks for it itself
{
	if (isandroid())
		return ZanvikPushAuthorizationStatus::NotDetermined;
	auto response = gPexToSDK->Pex2SDK(method);
	return response.code == ZVKPexToSDK::accepted ? response.data.toInt() : int(ZanvikPushAuthorizationStatus::NotDetermined);
}

} // namespace

Tab GameSDK::tabShare(std::optional<int> platform, const Value &config, int shareType)
{
	// Cloned because the platform is written into it below, and the caller's config must not
	// change.
	Value args = config ? config.clone() : Value::table();
	// A platform given by the caller wins over the SDK's first one. With neither, whatever config
	// says about the platform stays.
	if (platform)
		args.set("platform", *platform);
	else if (gGameSDK && !gGameSDK->platforms.empty())
		args.set("platform", gGameSDK->platforms.front());
	return answered(shareType == ShareType::Photo ? MethodName_Share_sharePhotoWithPlatfrom
												  : MethodName_Share_shareLinkWithPlatfrom,
					args, [shareType](const Value &answer) { tellShared(answer["result"].toInt(-1), shareType); });
}

Tab GameSDK::tabAccessForAudio()
{
	return permission(MethodName_AuthorizationKit_requestAccessForAudio, "granted", "MESSAGE_SDK_ACCESS_AUDIO");
}
Tab GameSDK::tabAccessForAlbum()
{
	return permission(MethodName_AuthorizationKit_requestAccessForAlbum, "granted", "MESSAGE_SDK_ACCESS_ALBUM");
}
Tab GameSDK::tabOpenSystemSetting()
{
	// This answer has its result under "isSuccess", not "granted" as for audio and album.
	return permission(MethodName_AuthorizationKit_openSystemSetting, "isSuccess", "MESSAGE_SDK_OPEN_SYSTEM_SETTING");
}

void GameSDK::shareChatUI()
{
	safeCall(answered(MethodName_IM_shareChatUI, {},
					  [](const Value &args) {
						  log("shared in the chat: " + args["targetId"].toText() + " " + args["type"].toText());
					  }),
			 "ShareChatUI");
}

void GameSDK::registerForPushNotifications()
{
	if (!isandroid())
		gPexToSDK->Pex2SDK(MethodName_Push_registerForPushNotifications);
}

void GameSDK::openPushNotificationsSettings()
{
	if (isandroid())
		ZadaDShowMsgTip("only available for (iOS)");
	else
		gPexToSDK->Pex2SDK(MethodName_Push_openPushNotificationsSettings);
}

int GameSDK::getPushAuthorizationState() const
{
	return allowed(MethodName_Push_pushAuthorizationState);
}
int GameSDK::getAuthorizationStatusForAlbum() const
{
	return allowed(MethodName_AuthorizationKit_authorizationStatusForAlbum);
}
int GameSDK::getAuthorizationStatusForAudio() const
{
	return allowed(MethodName_AuthorizationKit_authorizationStatusForAudio);
}
int GameSDK::getUserNotificationType() const
{
	return allowed(MethodName_AuthorizationKit_userNotificationType);
}

} // namespace game
