/*
 * Fills a ZVKPexToSDK with handlers, one for each method name that a desktop can answer. Plain
 * queries go through ask, and their value travels back in the Response itself; handlers with a
 * result for the session pass it to sdk.answer and return an empty Response. Those keep a
 * reference to sdk, so it has to outlive them. Account, language, insets and memory are looked up
 * when somebody asks, not when the handler is added.
 */
#include "app/constdef/JumpDef.h"
#include "app/game/gameFlow/SvrConfig.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/sdk/MethodName.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"
#include "app/game/gameFlow/sdk/ZVKPexSDKEnum.h"
#include "app/game/gameFlow/sdk/ZVKPexToSDK.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"
#include "engine/files/localSettingRead.h"
#include "engine/media/DeviceFacts.h"
#include "engine/node/Director.h"
#include "engine/window/Window.h"

// What the SDK's methods do on a machine without stores. What stands in neither list is refused.
namespace game {

namespace {

using Response = ZVKPexToSDK::Response;

// Orders that are taken and come to nothing.
constexpr const char *taken[] = {MethodName_SDK_online,
								 MethodName_SDK_reline,
								 MethodName_SDK_offline,
								 MethodName_SDK_setAppVersion,
								 MethodName_SDK_setAppLanguage,
								 MethodName_SDK_setLogLevel,
								 MethodName_SDK_updateGamePlayer,
								 MethodName_Account_setAccountCallBack,
								 MethodName_Account_showUserCenter,
								 MethodName_Account_showBindAccountView,
								 MethodName_Account_showSwitchAccountView,
								 MethodName_Account_showStartNewGameView,
								 MethodName_Terms_hidePolicyTerms,
								 MethodName_Report_reportFinishGuide,
								 MethodName_Report_reportLevel,
								 MethodName_Report_reportStartCheckout,
								 MethodName_Report_reportCancelPay,
								 MethodName_Report_reportPay,
								 MethodName_Report_reportJoinGroup,
								 MethodName_Report_reportAlliance,
								 MethodName_Report_reportPvp,
								 MethodName_Report_reportEnterGameStore,
								 MethodName_Report_reportEnterGiftBagStore,
								 MethodName_Report_reportGetGift,
								 MethodName_Report_reportConsumerGold,
								 MethodName_Report_reportShare,
								 MethodName_Report_reportCustomEvent,
								 MethodName_Report_ZVKReportEvent,
								 MethodName_Report_ZVKReportError,
								 MethodName_CrashFirebase_reportErrSupport,
								 MethodName_CrashFirebase_reportPexError,
								 MethodName_CrashFirebase_reportLog,
								 MethodName_CrashFirebase_setUserID,
								 MethodName_FAQ_showFAQ};

// The account of this machine: who was the last to log in by name. It holds on servers that know the developers' word.
std::string account()
{
	// Read from the settings at each call, so a name stored after the handlers were added counts
	// at the next login.
	return localSettings().getItem("System:LoginView:UserName-string").toText();
}

Value login()
{
	using ZVKPexSDKEnum::ZVKAccountAction;
	// The token is looked at last, since gSvrConfig may be null. Without a name, a configuration
	// or a token the caller gets LoginFail and no data.
	if (account().empty() || !gSvrConfig || gSvrConfig->developToken.empty())
		return Value::table({{"action", ZVKAccountAction::LoginFail}});
	// The token is the same for whoever logs in with this configuration, and deviceId is the same
	// on every desktop, so only the name tells players apart.
	Value data = Value::table({{"deviceId", "desktop"}, {"authId", gSvrConfig->developToken}, {"userId", account()}});
	return Value::table({{"action", ZVKAccountAction::Login}, {"data", data}});
}

// Takes a pointer to member, so that one function serves both the top and the bottom edge.
double inset(double Insets::*side)
{
	return hasDirector() ? director().screen().insets.*side : 0;
}

} // namespace

void addDesktopSDK(ZVKPexToSDK &sdk)
{
	// Wraps a plain function as a handler that ignores session and arguments. The function is
	// copied into the handler, because the parameter ends with this call while the handler stays
	// with sdk.
	auto ask = [&sdk](const char *name, std::function<Value()> answer) {
		sdk.add(name, [answer](auto, auto &) { return Response{.data = answer()}; });
	};
	// An empty value is still an answer; without a handler the call would be refused.
	for (const char *name : taken)
		ask(name, [] { return Value(); });
	// Zero reads as no for the bindings and the notch, and as no height for the status bar.
	for (const char *name : {MethodName_Account_getAccountBindStatus, MethodName_Account_isAccountBind,
							 MethodName_Account_currentUserIsBindGameCenter, MethodName_ToolKit_getStatusBarHeight,
							 MethodName_ToolKit_isNotchScreen})
		ask(name, [] { return 0; });
	ask(MethodName_SDK_getSdkVersion, [] { return "desktop"; });
	ask(MethodName_SDK_getAppInfo, [] { return R"({"name": "kingdom"})"; });
	ask(MethodName_Account_getUserInfo, [] { return Json::encode(Value::table({{"userId", account()}})); });
	// The result goes to the session, not into the Response: an action and, on success, the data
	// that login() has put together.
	sdk.add(MethodName_Account_login, [&sdk](auto session, auto &) {
		sdk.answer(session, login());
		return Response();
	});
	// What can be shared goes to the clipboard, and the browser shows it. Pages of the maker open there, too.
	auto share = [&sdk](const char *what) {
		// Only the pointer is kept, so it must point to a string that lives as long as the
		// handler, as the literals passed below do.
		return [&sdk, what](auto session, const Value &args) {
			std::string address = args[what].toText();
			std::string words = args["description"].toText();
			// The description "Join" and the address "/a.png" give "Join /a.png"; without a
			// description the address goes alone.
			copyToClipboard(words.empty() ? address : words + " " + address);
			if (address.starts_with("http") || address.starts_with("/"))
				openPage(address);
			using ZVKPexSDKEnum::ZanvikShareResult;
			// The address alone decides the result; a missing description doesn't matter.
			sdk.answer(session, Value::table({{"result", address.empty() ? ZanvikShareResult::IncompleteParameter
																		 : ZanvikShareResult::Success}}));
			return Response();
		};
	};
	sdk.add(MethodName_Share_shareLinkWithPlatfrom, share("urlString"));
	sdk.add(MethodName_Share_sharePhotoWithPlatfrom, share("photoUrlString"));
	sdk.add(MethodName_Community_showCommunity, [](auto, const Value &) {
		// A missing configuration and an empty page both lead to the chat.
		if (std::string address = gSvrConfig ? gSvrConfig->communityPage : ""; !address.empty())
			openPage(address);
		else // lords meet in the game itself
			ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::CHAT);
		return Response();
	});
	for (const char *shown : {MethodName_Support_showH5Page, MethodName_Support_showQuestionNaireView})
		sdk.add(shown, [](auto, const Value &args) {
			openPage(args["url"].toText());
			return Response();
		});
	// Nothing is shown: the session hears at once that the terms are agreed to, so whoever waits
	// for that can go on.
	sdk.add(MethodName_Terms_showPolicyTerms, [&sdk](auto session, auto &) {
		sdk.answer(session, Value::table({{"isAgree", true}}));
		return Response();
	});

	// Each entry is called with the same sdk, so a part can add its handlers without being named
	// here.
	for (auto adds : DesktopPart::all())
		adds(sdk);

	ask(MethodName_ToolKit_deviceLanguage, [] { return device().language(); });
	ask(MethodName_ToolKit_getSafeAreaTop, [] { return inset(&Insets::top); });
	ask(MethodName_ToolKit_getSafeAreaBottom, [] { return inset(&Insets::bottom); });
	ask(MethodName_ToolKit_getNotchProperty, [] { return "{}"; });
	ask(MethodName_ToolKit_getAvailableMemory, [] { return device().freeMemory(); });
	ask(MethodName_ToolKit_getUsedMemory, [] { return device().usedMemory(); });
	ask(MethodName_ToolKit_getTotalMemory, [] { return device().totalMemory(); });
	ask(MethodName_ToolKit_getAvailableDiskSpace, [] { return device().freeDisk(files().writablePath()); });
}

} // namespace game
