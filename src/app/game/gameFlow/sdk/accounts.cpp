/*
 * Logs the player in through the SDK, keeps the account's data and tells the SDK what it needs to
 * know of the game. The login runs as a flow of several tries and reports its steps both upward,
 * as LOGIN_FLOW, and to the statistics. When it succeeds, it stores the ids and the bound
 * platforms. Changes made later on the SDK's screens come in through tabAccountListener and may
 * lead to a new login. gPexToSDK must be set before these methods are called, and online() also
 * needs the player's controllers to hold his data.
 */
#include "app/MyApp/MyApp.h"
#include "app/common/gameMessageManager.h"
#include "app/common/tabMachine/g_t.h"
#include "app/constdef/LoginDef.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerDressCtr.h"
#include "app/game/gameFlow/gameFlow.h"
#include "app/game/gameFlow/sdk/FirebaseCrashlytics.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "app/game/gameFlow/sdk/MethodName.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"
#include "app/game/gameFlow/sdk/ZVKLogEventEnum.h"
#include "app/game/gameFlow/sdk/ZVKPexToSDK.h"
#include "app/game/gameFlow/update/GameUpdate.h"
#include "engine/base/Log.h"
#include "engine/files/Json.h"
#include "engine/files/localSettingRead.h"
#include "engine/media/DeviceFacts.h"
#include "server/ResourceEnum.h"

// Who plays: the account of the maker's SDK.
namespace game {

using ZVKPexSDKEnum::ZVKAccountAction;
namespace Login = ZVKLogEventEnum::Login;

namespace {

// The first try counts, so a login waits at most twice.
constexpr int maxTries = 3;

// Text languages as the SDK counts them.
constexpr auto LangStr2SDKEnum = lookup<std::string_view, int>(
	{{"ar", ZVKPexSDKEnum::AppLanguage::Arabic},          {"en", ZVKPexSDKEnum::AppLanguage::English},
	 {"de", ZVKPexSDKEnum::AppLanguage::Deutsch},         {"fr", ZVKPexSDKEnum::AppLanguage::French},
	 {"es", ZVKPexSDKEnum::AppLanguage::Spanish},         {"fa", ZVKPexSDKEnum::AppLanguage::Farsi},
	 {"tr", ZVKPexSDKEnum::AppLanguage::Turkey},          {"ko", ZVKPexSDKEnum::AppLanguage::Korea},
	 {"it", ZVKPexSDKEnum::AppLanguage::Italian},         {"pt", ZVKPexSDKEnum::AppLanguage::Portugal},
	 {"ru", ZVKPexSDKEnum::AppLanguage::Russian},         {"ja", ZVKPexSDKEnum::AppLanguage::Japanese},
	 {"th", ZVKPexSDKEnum::AppLanguage::Thailand},        {"id", ZVKPexSDKEnum::AppLanguage::Indonesia},
	 {"pl", ZVKPexSDKEnum::AppLanguage::Polski},          {"ro", ZVKPexSDKEnum::AppLanguage::Romanian},
	 {"nl", ZVKPexSDKEnum::AppLanguage::Dutch},           {"vi", ZVKPexSDKEnum::AppLanguage::Vietnamese},
	 {"zh-CN", ZVKPexSDKEnum::AppLanguage::SimplifiedCH}, {"zh-TW", ZVKPexSDKEnum::AppLanguage::TraditionalCH}});

// A refused question counts as no, and so does an accepted one whose data isn't 1.
bool isYes(const char *question, const Value &args = {})
{
	auto response = gPexToSDK->Pex2SDK(question, args);
	return response.code == ZVKPexToSDK::accepted && response.data == 1;
}

// Gives nothing unless the SDK accepted the question and its text decodes to a table, so callers
// can keep what they had.
std::optional<Value> record(const char *question) // from a JSON text
{
	auto response = gPexToSDK->Pex2SDK(question);
	auto decoded = Json::decode(response.data.toText());
	if (response.code != ZVKPexToSDK::accepted || !decoded.value.isTable())
		return {};
	return decoded.value;
}

// Sends the step's name upward from the flow's context, so that whoever runs the login can follow
// it.
void tell(Context &c, const char *flowName)
{
	c.upwardNotify(Value::table({{"name", "LOGIN_FLOW"}, {"flowName", flowName}}));
}

// The player as the SDK wants him.
Value player()
{
	auto &base = ctrl<PlayerBaseCtr>();
	return Value::table({{"playerName", base.getPlayerName()},
						 {"playerId", base.getPlayerID()},
						 {"serverId", std::to_string(base.getServerID())}});
}

} // namespace

// --- the account's own changes, made on the SDK's screens

Tab GameSDK::tabAccountListener()
{
	return listener(MethodName_Account_setAccountCallBack, [this](const Value &told) { onAccountEvent(told); });
}

void GameSDK::onAccountEvent(const Value &event_)
{
	using LoginDef::LogoutReason;
	const char *message = nullptr;
	int reason = 0;
	// Login and LoginFail end in default, since login() takes them as the answer to its own call.
	switch (event_["action"].toInt()) {
	// A bind leaves reason at 0: the message is sent and the game goes on. The other two set a
	// reason and so lead to a new login.
	case ZVKAccountAction::Bind: message = "MESSAGE_SDK_ACCOUNTACTION_BIND"; break;
	case ZVKAccountAction::Reload: message = "MESSAGE_SDK_ACCOUNTACTION_RELOAD", reason = LogoutReason::SDKReload; break;
	case ZVKAccountAction::UpdatePassword:
		message = "MESSAGE_SDK_ACCOUNTACTION_UPDATEPWD", reason = LogoutReason::SDKReloadUpdatePwd;
		break;
	default: return;
	}
	send(message, {{"data", event_["data"]}});
	if (!reason)
		return;
	// Stored before the new login starts, so the reason is already in the settings while that
	// runs.
	localSettings().setItem("latest_logout_reason-integer", reason);
	gGameFlowContext->call("SDKReload", gGameFlowContext->tabReLogin());
}

// --- the login

TabOf<bool> GameSDK::tabLogin()
{
	return flow(this, &GameSDK::login);
}

Flow<bool> GameSDK::login(Context &c)
{
	auto isSet = [](const char *key) { return localSettings().getItem(key).toBool(); };
	for (int attempt = 1;; attempt++) {
		// Both settings work only in a developer build. With the first one on, the SDK isn't asked
		// at all: if the second is set too, the login succeeds at once, otherwise each try fails
		// and the third ends in SDKLoginFail.
		if (gSDKMgr->isDeveloperBuild() && isSet("cheat_test_sdk_login_flow-bool")) {
			if (isSet("cheat_test_sdk_login_flag-bool")) {
				// Only accountInfo is filled on this way; deviceId, authId, userId and platforms
				// stay as they were.
				accountInfo = Value::table({{"userId", localSettings().getItem("System:LoginView:UserName-string")}});
				tell(c, "ConnectServer");
				co_return true;
			}
		} else {
			gSDKMgr->logEvent(Login::SDKStartLogin);
			gSDKMgr->logEvent(Login::SDKOnLogin);
			tell(c, "SDKLogin");
			Value answer = co_await c.call("sdk", tabSDK(MethodName_Account_login));
			// No answer at all ends the login without another try. Only an answer with the action
			// LoginFail is tried again.
			if (!answer) {
				gSDKMgr->logEvent(Login::SDKLoginFail);
				tell(c, "SDKLoginFail");
				co_return false;
			}
			const Value &args = answer["args"], &data = args["data"];
			if (args["action"] == ZVKAccountAction::Login) {
				deviceId = data["deviceId"].toText();
				authId = data["authId"];
				userId = data["userId"];
				// Called for its effect on accountInfo. If the SDK has no record to give, the
				// login still succeeds and the former value stays.
				getUserInfo();
				platforms = getBindPlatform();
				listenToUnread();
				FirebaseCrashlytics::getInstance().sdkLoginSet();
				tell(c, "ConnectServer");
				gSDKMgr->logEvent(Login::SDKLoginSuccess);
				co_return true;
			}
			if (args["action"] != ZVKAccountAction::LoginFail)
				co_return false;
			// The network's state only chooses the event; both kinds of failure are tried again
			// alike.
			bool isCutOff = networkStatus == ZVKPexSDKEnum::AFNetworkReachabilityStatus::NotReachable;
			gSDKMgr->logEvent(isCutOff ? Login::SDKLoginNetErr : Login::SDKLoginFail);
		}
		// Stands before the delay, so the last failure is told without a further wait.
		if (attempt == maxTries) {
			tell(c, "SDKLoginFail");
			co_return false;
		}
		co_await g_t::delay(1);
	}
}

std::vector<int> GameSDK::getBindPlatform() const
{
	// An account that isn't bound gives an empty list without a question for each platform. With
	// Facebook and Apple bound the list is {2, 8}, their numbers in accountPlatform.
	std::vector<int> bound;
	if (isAccountBind())
		for (auto &platform : membersOf<ZVKPexSDKEnum::accountPlatform>())
			if (getAccountBindStatus(platform.value))
				bound.push_back(platform.value);
	return bound;
}

bool GameSDK::getAccountBindStatus(int platform) const
{
	return isYes(MethodName_Account_getAccountBindStatus, Value::table({{"platform", platform}}));
}
bool GameSDK::isAccountBind() const
{
	return isYes(MethodName_Account_isAccountBind);
}
bool GameSDK::currentUserIsBindGameCenter() const
{
	return isYes(MethodName_Account_currentUserIsBindGameCenter);
}

std::optional<Value> GameSDK::getUserInfo()
{
	auto info = record(MethodName_Account_getUserInfo);
	// Without a record accountInfo keeps its old value, while the caller gets an empty optional
	// and can tell the difference.
	if (info)
		accountInfo = *info;
	return info;
}

std::string GameSDK::getSdkVersion() const
{
	auto response = gPexToSDK->Pex2SDK(MethodName_SDK_getSdkVersion);
	return response.code == ZVKPexToSDK::accepted ? response.data.toText() : "";
}

std::optional<Value> GameSDK::getAppInfo()
{
	auto info = record(MethodName_SDK_getAppInfo);
	if (info)
		appInfo = *info;
	return info;
}

// --- what the SDK is told

void GameSDK::online()
{
	// The player's name, id, server and VIP level are read at this moment, so later changes need
	// tabUpdatePlayer or another call.
	Value args = player();
	args.set("gameVersion", gGameUpdate->GAME_VERSION);
	args.set("vipLevel", std::to_string(ctrl<PlayerBaseCtr>().getVIPLevel()));
	gPexToSDK->Pex2SDK(MethodName_SDK_online, args);
	// Comes after the SDK was told who plays, as do the adverts, the products and the rewards
	// below.
	chat.IMInit();
	ADInit();
	getProductList();
	gPexToSDK->Pex2SDK(MethodName_PayKit_processReward);
}

Tab GameSDK::tabUpdatePlayer()
{
	Value args = player();
	// Without a head put on, 0 is used: the picture is "icon_0.png", and for head 12 it is
	// "icon_12.png".
	int64_t head = ctrl<PlayerDressCtr>().getCurDress(SkinTypeEnum::KING_HEAD).value_or(0);
	args.set("sysPhoto", "icon_" + std::to_string(head) + ".png");
	args.set("extension", "");
	// On iOS the returned tab makes an SDK call of its own. On Android the data is sent when step
	// s1 runs, with no wait for an answer, and elsewhere that step does nothing. args is captured
	// by value, since this method may have returned by then.
	if (device().platform == "ios")
		return tabSDK(MethodName_SDK_updateGamePlayer, args);
	return Tab{{"s1", [args] {
					if (device().platform == "android")
						gPexToSDK->Pex2SDK(MethodName_SDK_updateGamePlayer, args);
				}}};
}

Tab GameSDK::tabShowPolicyTerms()
{
	return flow([](Context &c) -> Flow<> {
		Value answer = co_await c.call("terms", tabSDK(MethodName_Terms_showPolicyTerms));
		// An answer without agreement closes the game. If no answer comes, the game goes on.
		if (answer && !answer["args"]["isAgree"])
			gApp->exit();
	});
}

void GameSDK::setAppLanguage(const std::string &code)
{
	// "ko" is sent as 8. A code missing from the list gives a null pointer, and the call then goes
	// out without "lang".
	const int *language = LangStr2SDKEnum.find(code);
	log("===========setAppLanguage " + code + " " + (language ? std::to_string(*language) : "nil"));
	gPexToSDK->Pex2SDK(MethodName_SDK_setAppLanguage, language ? Value::table({{"lang", *language}}) : Value::table());
}

void GameSDK::setAppVersion(const std::string &version)
{
	// This call and those below drop the response, so a refusal goes unnoticed here.
	gPexToSDK->Pex2SDK(MethodName_SDK_setAppVersion, Value::table({{"version", version}}));
}
void GameSDK::setLogLevel(int level)
{
	gPexToSDK->Pex2SDK(MethodName_SDK_setLogLevel, Value::table({{"logLevel", level}}));
}
void GameSDK::reline()
{
	gPexToSDK->Pex2SDK(MethodName_SDK_reline);
}
void GameSDK::offline()
{
	gPexToSDK->Pex2SDK(MethodName_SDK_offline);
}
void GameSDK::showUserCenter()
{
	// What the player changes on the SDK's account screens doesn't come back from this call;
	// onAccountEvent hears of it.
	gPexToSDK->Pex2SDK(MethodName_Account_showUserCenter);
}
void GameSDK::showBindAccountView()
{
	gPexToSDK->Pex2SDK(MethodName_Account_showBindAccountView);
}
void GameSDK::showSwitchAccountView()
{
	gPexToSDK->Pex2SDK(MethodName_Account_showSwitchAccountView);
}
void GameSDK::showStartNewGameView()
{
	gPexToSDK->Pex2SDK(MethodName_Account_showStartNewGameView);
}
void GameSDK::hidePolicyTerms()
{
	gPexToSDK->Pex2SDK(MethodName_Terms_hidePolicyTerms);
}

} // namespace game
