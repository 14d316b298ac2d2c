#include "app/common/ConfigManager.h"
#include "app/common/localized/i18n.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/LoadingDef.h"
#include "app/constdef/constValue.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/MsgCenter.h"
#include "app/game/gameFlow/Native.h"
#include "app/game/gameFlow/QXLoginView.h"
#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/gameFlow.h"
#include "app/game/gameFlow/mgr/GameMgr.h"
#include "app/game/gameFlow/mgr/InputMgr.h"
#include "app/game/gameFlow/mgr/LoadingMgr.h"
#include "app/game/gameFlow/sdk/NotifyMgr.h"
#include "engine/base/AtEnd.h"
#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "engine/files/InstalledUpdate.h"
#include "engine/files/localSettingRead.h"
#include "engine/media/DeviceFacts.h"
#include "engine/net/JobSystem.h"
#include "server/Server.h"

// The login: one of three ways to say who plays, the server's steps, and what follows a failure.
namespace game {

using LoginDef::LoginResult;
using native::ClientMode;

namespace {

constexpr int maxRetries = 3;
constexpr int wrongToken = 803;      // refused logins: the client's settings name another one;
constexpr int kingdomInUse = 806;    // another program has the kingdoms open;
constexpr int kingdomDamaged = 807;  // some of it is lost, the next login goes on with the rest;
constexpr int kingdomUnknown = 808;  // nobody has that name yet;
constexpr int rulesUnreadable = 809; // the server's tables are damaged;
constexpr int kingdomTaken = 810;    // somebody has that name, and it may be another one

// What the player is told after a failure: ids of texts. "yes" either goes on or, on a box that stays, asks for help.
struct Failure {
	int result = 0, code = 0; // code 0: whichever
	int title = 0, message = 0, yes = 0, no = 0;
	bool yesGoesOn = false;
};
constexpr Failure noNetwork{.title = 610053, .message = 610054, .yes = 160003, .yesGoesOn = true};
constexpr Failure tooOften{.title = 610002, .message = 610051, .yes = 610027};
constexpr Failure failures[] = {
	{LoginResult::CONNECT_FAILED, 0, 610002, 611013, 700016, 610024},
	{LoginResult::AUTH_FAILED, MsgCenter::linkLost, 610002, 611044, 700016, 610024},
	{LoginResult::AUTH_FAILED, wrongToken, 610002, 335005, 610024, 0, true},
	{LoginResult::AUTH_FAILED, MsgCenter::userSealed, 610002, 611023, 700016},
	{LoginResult::AUTH_FAILED, MsgCenter::notInWhitelist, 610002, 330031, 160003, 0, true},
	{LoginResult::AUTH_FAILED, MsgCenter::kingdomUnreadable, 610002, 335015, 610024, 0, true},
	{LoginResult::AUTH_FAILED, kingdomInUse, 610002, 335019, 610024, 0, true},
	{LoginResult::AUTH_FAILED, MsgCenter::kingdomBroken, 610002, 335016, 160003, 0, true},
	{LoginResult::AUTH_FAILED, kingdomDamaged, 160000, 335021, 160003, 0, true},
	{LoginResult::AUTH_FAILED, rulesUnreadable, 610002, 335022, 610024, 0, true},
	{LoginResult::AUTH_FAILED, 0, 610002, 610046, 610024, 0, true},
	{LoginResult::LOGIN_DATA_FAILED, 0, 610002, 611042, 700016, 610024},
	{LoginResult::LOGIN_DATA_TIMEOUT, 0, 610047, 610048, 160003, 0, true},
};

const Failure *failureOf(const GameLogin::Outcome &outcome, int attempt)
{
	if (!native::hasNetwork())
		return &noNetwork;
	if (attempt > maxRetries)
		return &tooOften;
	for (auto &failure : failures)
		if (failure.result == outcome.result && (!failure.code || failure.code == outcome.code))
			return &failure;
	return nullptr;
}

// Whether neither the network nor the kingdom is the reason.
bool isOfClient(const GameLogin::Outcome &outcome)
{
	bool hasAnswered = outcome.result == LoginResult::AUTH_FAILED && outcome.code != MsgCenter::linkLost;
	return native::hasNetwork() && (!hasAnswered || outcome.code == wrongToken);
}

SystemBox boxOf(const Failure &failure)
{
	SystemBox box{.title = i18nt(failure.title), .showMsg = i18nt(failure.message), .yes = i18nt(failure.yes)};
	if (failure.no)
		box.no = i18nt(failure.no);
	box.closeWhenYes = failure.yesGoesOn;
	box.onConfirm = native::showFAQ;
	if (!failure.yesGoesOn && !native::hasFAQ()) { // the only thing left is another try
		box.yes = i18nt(610024);
		box.no = {};
		box.closeWhenYes = true;
	}
	return box;
}

// What he can do about his own folder. Of others' servers he is told no path.
Value whyUnreadable(const server::Server &own)
{
	if (std::string place = own.lockedPlace(); !place.empty())
		return i18nt("login_locked", {{"place", place}});
	return i18n(335015) + "\n\n" + own.problem();
}

bool isSdkTest()
{
	return gSDKMgr->isDeveloperBuild() && localSettings().getItem("cheat_test_sdk_login_flow-bool").toBool();
}

void useLanguage(const std::string &chosen) // "": none, it was kept from an earlier attempt
{
	if (!chosen.empty() && chosen != gConfig->getLanguage())
		engine::guarded([&] { gConfig->setLanguage(ConfigManager::toUpperCN(chosen), false, true); });
}

Value loginInfoOf(const LoginParam &param, const std::string &token, const std::string &account, const std::string &language)
{
	return Value::table({{"serverid", param.serverId},
						 {"ip", gSvrConfig->ip},
						 {"port", gSvrConfig->port},
						 {"sdkToken", token},
						 {"lang", language},
						 {"uid", param.uid},
						 {"account", account},
						 {"clientInfo", native::clientInfo()}});
}

} // namespace

TabOf<void> gameFlowContext::tabLogin(LoginParam param)
{
	return flow(this, &gameFlowContext::login, std::move(param));
}

Flow<> gameFlowContext::login(Context &c, LoginParam param)
{
	g_gameFlow->isOnLogin = true;
	AtEnd over{[] { g_gameFlow->isOnLogin = false; }};
	const LoadingParam connecting{.tag = LoadingDef::Tag::Connect};

	for (int attempt = 1;;) {
		if (gate_.onUpdating)
			co_return;
		GameLogin::Outcome outcome = co_await c.call("variant", loginVariant(param));
		gLoadingMgr->closeLoading(connecting.tag);
		if (outcome.isSuccess)
			break;
		if (outcome.code == kingdomUnknown || outcome.code == kingdomTaken) {
			resetLoadingMgr();
			param.loginInfo =
				co_await c.call("isHe", flow(this, &gameFlowContext::askWhetherItIsHe, outcome.code == kingdomTaken));
			gameLogin->gameServer->reInit();
			continue;
		}
		const Failure *failure = outcome.result ? failureOf(outcome, attempt) : nullptr;
		if (failure)
			lastRefusal = isOfClient(outcome) ? Refusal::ofClient : Refusal::ofKingdom;
		resetLoadingMgr();
		if (!failure) { // nobody has logged in: the login screen offers to try again
			if (auto view = loginView())
				view->offerAgain(outcome.result == LoginResult::SDK_LOGIN_FAILED ? 611011 : 611112);
			co_return;
		}
		SystemBox box = boxOf(*failure);
		if (outcome.code == MsgCenter::kingdomUnreadable && gSvrConfig->own)
			box.showMsg = whyUnreadable(*gSvrConfig->own);
		if (outcome.code == kingdomInUse && gSvrConfig->own)
			box.showMsg = i18n(335019) + "\n\n" + gSvrConfig->own->problem();
		if (outcome.code == wrongToken)
			reportTrouble("login: the server asks for another token; --token WORD gives it");
		co_await c.call("failure", tabShowSystemCheckBox(box));

		if (checkBackToLogin() || std::exchange(bIsShowAnnouncementView, false)) {
			call("ReconnectBackToLogin", tabReLogin());
			co_return;
		}
		if (failure != &noNetwork) {
			attempt++;
			if (!param.loginInfo)
				param.loginInfo = gameLogin->getLoginInfo();
		}
		gLoadingMgr->showLoading(connecting);
		gameLogin->gameServer->reInit();
	}

	co_await c.call("frame", g_t::delay(0)); // the controllers have filled this one, and the city fills another
	c.upwardNotify(Value::table({{"name", "LOGIN_ENTER_GAME"}}));
	native::online();
	g_gameFlow->isOnLogin = false;
	if (!gameLogin->gameServer->isServerConnected) // lost on the last steps, when nobody listened
		c.upwardNotify(Value::table({{"name", "SERVER_DISCONNECTED"}, {"disconnectType", gDisconnectType::LOST_CONNECT}}));
}

// Nobody has the name that he has typed, or somebody whom he may not be. Gives with what to try again; nothing: he says anew who
// he is.
Flow<Value> gameFlowContext::askWhetherItIsHe(Context &c, bool isTaken)
{
	Value info = gameLogin->getLoginInfo().clone();
	std::string name = info["account"].toText();
	if (auto view = isTaken ? loginView() : ViewRef<QXLoginView>())
		if (std::string other = view->offerAnother(name); !other.empty()) {
			info.set("account", other);
			co_return info;
		}
	SystemBox box{.title = i18nt(160000),
				  .showMsg = i18nt(isTaken ? "login_taken" : "login_unknown", {{"name", name}}),
				  .yes = i18nt(isTaken ? "login_is_me" : "login_begin"),
				  .no = i18nt(160004)};
	SystemBoxes::Answer isYes = co_await c.call("box", tabShowSystemCheckBox(box));
	if (isYes != true)
		co_return {};
	if (isTaken)
		info.set("former", name);
	else
		info.set("onlyKnown", {});
	co_return info;
}

// --- who plays

TabOf<GameLogin::Outcome> gameFlowContext::loginVariant(const LoginParam &param)
{
	// the makers' own devices choose their server, also with the players' client
	bool isWhite = gGameUpdate->getIsWhite() && !localSettings().getItem("cheat_switch_white_env-bool");
	if (isSdkTest() || (native::getClientMode() == ClientMode::Release && !isWhite))
		return flow(this, &gameFlowContext::tabReleaseLogin, param);
	if (native::getClientMode() != ClientMode::CustomService)
		return flow(this, &gameFlowContext::tabDevLogin, param);
	return flow(this, &gameFlowContext::tabCustomServiceLogin, param);
}

// With the account of the maker's SDK, which is asked anew each time.
Flow<GameLogin::Outcome> gameFlowContext::tabReleaseLogin(Context &c, LoginParam param)
{
	c.upwardNotify(Value::table({{"name", "LOGIN_START"}}));
	bool isKnown = co_await c.call("sdk", native::tabLogin());
	if (!isKnown)
		co_return {.result = LoginResult::SDK_LOGIN_FAILED};
	std::string token = isSdkTest() ? gSvrConfig->developToken : native::authId();
	if (isSdkTest() && !gSvrConfig->ipCfg.test.empty()) {
		constexpr int testPort = 9002;
		gSvrConfig->ip = gSvrConfig->ipCfg.test;
		gSvrConfig->port = testPort;
	}
	Value info = loginInfoOf(param, token, native::userId(), gConfig->getLanguage());
	co_return co_await c.call("server", flow(this, &gameFlowContext::tabGameLogin, info));
}

// With a name that the developer types, on a server of his choice.
Flow<GameLogin::Outcome> gameFlowContext::tabDevLogin(Context &c, LoginParam param)
{
	Value info = param.loginInfo;
	if (!info)
		info = co_await c.call("who", flow(this, &gameFlowContext::tabGetDevLoginInfo));
	if (!info)
		co_return {};
	c.upwardNotify(Value::table({{"name", "LOGIN_START"}}));
	gSvrConfig->ip = info["ip"].toText();
	gSvrConfig->port = info["port"].toInt();
	useLanguage(info["lang"].toText());

	std::string account = info["account"].toText(), token = gSvrConfig->developToken;
	bool onlyKnown = info["onlyKnown"].toBool() && !account.empty();
	if (account.empty() && !device().isDesktop()) { // a phone has an account of its own
		bool isKnown = bool(param.serverId);
		if (!isKnown)
			isKnown = co_await c.call("sdk", native::tabLogin());
		localSettings().setItem(userNameSetting, "");
		if (!isKnown)
			co_return {.result = LoginResult::SDK_LOGIN_FAILED};
	}
	if (account.empty()) {
		account = native::userId();
		token = native::authId();
	}
	Value asked = std::exchange(info, loginInfoOf(param, token, account, gConfig->getLanguage()));
	info.set("onlyKnown", onlyKnown);
	info.set("onlyNew", asked["onlyNew"]);
	info.set("former", asked["former"]);
	log("login: " + gSvrConfig->ip + ":" + std::to_string(gSvrConfig->port));
	co_return co_await c.call("server", flow(this, &gameFlowContext::tabGameLogin, info));
}

// As somebody whom the customer service helps; asked about each time, so that nobody plays as a stranger by mistake.
Flow<GameLogin::Outcome> gameFlowContext::tabCustomServiceLogin(Context &c, LoginParam param)
{
	Value info = param.loginInfo;
	std::string account;
	while (account.empty()) {
		if (!info)
			info = co_await c.call("who", flow(this, &gameFlowContext::tabGetDevLoginInfo));
		if (!info)
			co_return {};
		account = info["account"].toText();
		SystemBox box{.title = "account", .showMsg = "please confirm your account info:\n\n" + account, .yes = i18nt(160003)};
		co_await c.call("confirm", tabShowSystemCheckBox(box));
		if (account.empty()) {
			ZadaDShowMsgTip(i18nt(610058));
			info = {};
		}
	}
	gSvrConfig->ip = info["ip"].toText();
	gSvrConfig->port = info["port"].toInt();
	useLanguage(info["lang"].toText());
	if (auto view = loginView())
		view->startLogin();
	info = loginInfoOf(param, gSvrConfig->serviceToken, account, {});
	co_return co_await c.call("server", flow(this, &gameFlowContext::tabGameLogin, info));
}

Flow<Value> gameFlowContext::tabGetDevLoginInfo(Context &c)
{
	auto view = loginView();
	if (!view)
		co_return {};
	std::string name = localSettings().getItem(userNameSetting).toText();
	int server = localSettings().getItem(serverSetting).toInt();
	Value language = gConfig->getClientConfigByKey("setting_language", "language", gConfig->getLanguageToUpper());
	co_return co_await c.call("view", view->tabGetDevLoginInfo(name, server, language["id"].toInt(1)));
}

// --- the server

// Around the steps of the login itself stand the controllers' and managers' stages.
Flow<GameLogin::Outcome> gameFlowContext::tabGameLogin(Context &c, Value loginInfo)
{
	if (loginInfo["sdkToken"].text().empty()) { // the server would take it for somebody without a name
		reportTrouble("login: there is no token to log in with; developers set theirs in res/settings/server.json");
		ZadaDShowMsgTip(i18nt(611045));
		co_return {};
	}
	gameLogin->setLoginInfo(loginInfo);
	auto steps = flow(gameLogin.get(), &GameLogin::tabGameLogin, gSvrConfig->ip, gSvrConfig->port);
	// the EARLY ones register for the pushes of "loadData" before it goes out
	Tab early{{"s1", [steps](Context &steps_) { steps_.call("s2", steps, {"a1"}); }},
			  {"s2_event",
			   [](Context &steps_, const Value &message) {
				   if (message["name"] == "LOGIN_FLOW" && message["flowName"] == "SyncUserData") {
					   steps_.call("tabMgrEarly", gGameMgr->tabMgr(Stage::EARLY));
					   steps_.call("tabCtrlEarly", gGameCtrl->tabCtrlEarly());
				   }
				   return false;
			   }},
			  {"s3", [](Context &steps_) { steps_.output(steps_.v["a1"]); }}};
	auto outcome = co_await c.call("steps", TabOf<GameLogin::Outcome>(early));
	if (!outcome.isSuccess)
		co_return outcome;
	native::logEvent("GameServerLoginOver");
	co_await c.call("tabMgrEnterGame", gGameMgr->tabMgr(Stage::ENTERGAME));
	co_await c.call("enterGame", gGameCtrl->tabCtrlEnterGame());
	native::logEvent("GameLoadEnterGameCtrl");
	co_await c.call("tabMgrDelay", gGameMgr->tabMgr(Stage::DELAY));
	co_await c.call("tabCtrlDelay", gGameCtrl->tabCtrlDelay());
	native::logEvent("GameLoadDelayCtrl");
	co_return outcome;
}

void gameFlowContext::onError()
{
	if (!bEnterGame && !hasSub("stuck"))
		call("stuck", flow(this, &gameFlowContext::tellIfStuck));
}

// An error on the way into the city: when it doesn't open, files of the game itself are damaged or missing.
Flow<> gameFlowContext::tellIfStuck(Context &c)
{
	constexpr double longEnough = 5;
	co_await g_t::delay(longEnough);
	bool isInside = bEnterGame && !loginView();
	if (isInside || !gameLogin->gameServer->isServerLogined || InstalledUpdate().isOnTrial()) // which gives way by itself
		co_return;
	resetLoadingMgr();
	SystemBox box{.title = i18nt(610002), .showMsg = i18nt(335022), .yes = i18nt(610024)};
	co_await c.call("box", tabShowSystemCheckBox(box));
	jobs().launchReloadPex();
}

void gameFlowContext::enterGame()
{
	if (auto view = loginView())
		view->enterGame();
	resetLoadingMgr();
	g_gameFlow->isOnDisconnect = false;
	bEnterGame = true;
	ctrl<NotifyMgr>().fireAll();
	ctrl<PlayerBaseCtr>().requrestLanguageClientSyn();
	gUIMgr->closeByName("AnnouncementMaintainView");
	gInputMgr->watchInputIdle();
	send("MESSAGE_MAINSCEN_LOGINSUCCESS");
	if (!gIsReconnecting) // else the screens come first
		send("MESSAGE_GUIDE_CHECK_ALL_GUIDE");
}

} // namespace game
