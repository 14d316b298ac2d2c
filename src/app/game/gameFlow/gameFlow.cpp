/*
 * Runs the game as one state machine. gameFlow owns the machine, sets its error handlers and
 * installs gameFlowContext as the root; the root's s1 brings up managers, interface, controllers,
 * guide, updates and login, and s2 starts the game's own flow if that was asked for. Login and
 * disconnect messages reach event(), which hands them to the login view, the reconnect or the
 * entry into the game. The globals are plain pointers to what s1 has created and are cleared in
 * final(), so use them only while the root runs.
 */
#include "app/game/gameFlow/gameFlow.h"

#include "app/common/developer.h"
#include "app/common/helpers/olderServices.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/common/ui/uiDeque.h"
#include "app/game/commonView/boxes/CommonSysMsgBox.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/GameServer.h"
#include "app/game/gameFlow/Native.h"
#include "app/game/gameFlow/QXLoginView.h"
#include "app/game/gameFlow/UIContext.h"
#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/LinkCtrl.h"
#include "app/game/gameFlow/gamePlay.h"
#include "app/game/gameFlow/mgr/GameMgr.h"
#include "app/game/gameFlow/mgr/InputMgr.h"
#include "app/game/gameFlow/mgr/LoadingMgr.h"
#include "app/game/gameFlow/mgr/ResMgr.h"
#include "app/game/gameFlow/sdk/FirebaseCrashlytics.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "app/game/gameFlow/sdk/ZVKLogEventEnum.h"
#include "app/game/gameFlow/update/GameHDRes.h"
#include "app/game/gameFlow/update/GameUpdate.h"
#include "engine/base/Faults.h"
#include "engine/files/FileUtils.h"
#include "engine/files/localSettingRead.h"

namespace game {

gameFlow *g_gameFlow = nullptr;
gameFlowContext *gGameFlowContext = nullptr;
bool gIsReconnecting = false;

// --- the machine

gameFlow::gameFlow(std::function<double()> clock) : clock_(std::move(clock))
{
	// Set here and not in start(), because the root's first steps already go through this pointer.
	g_gameFlow = this;
}

gameFlow::~gameFlow()
{
	// The machine stops while g_gameFlow is still set, as tabs that are ending may yet use it.
	machine_.stop();
	g_gameFlow = nullptr;
}

void gameFlow::start(bool startsGame)
{
	// Kept so that reset() can start again in the same way.
	startsGame_ = startsGame;
	// isExpansionTold lives inside the handler, so the expansion file's path and presence are
	// logged at most once per start(). It stays false while there is no SDK or no path, and the
	// next error tries again.
	machine_.onReport = [isExpansionTold = false](const std::string &error, const std::string &text) mutable {
		reportFault("uncaught exception: " + error); // tests and scripts fail by it
		auto &crashes = FirebaseCrashlytics::getInstance();
		if (std::string path = isExpansionTold || !gGameSDK ? "" : gGameSDK->getObbFilePath(); !path.empty()) {
			crashes.log(path);
			crashes.log(files().isFileExist(path) ? "true" : "false");
			isExpansionTold = true;
		}
		crashes.allSet(error, text);
		// An error can arrive before s1 has set the context or after final() has cleared it.
		if (gGameFlowContext)
			gGameFlowContext->onError();
	};
	machine_.onAlert = [](const std::string &title, const std::string &text, const std::string &noMore, const std::string &yes) {
		constexpr const char *wanted = "Game:ReleaseAlertWindow-bool";
		// The box needs a developer build, a UI manager and the setting. Its "no more" button
		// switches the setting off, which silences later alerts too. Texts of up to 600 characters
		// are shown whole, longer ones are cut.
		if (developer::isBuild() && gUIMgr && localSettings().getItem(wanted).toBool())
			gUIMgr->show<CommonSysMsgBox>(
				{.title = title,
				 .desc = text.substr(0, 600),
				 .btnYesData = CommonSysMsgBox::BtnData{yes, {}},
				 .btnNoData = CommonSysMsgBox::BtnData{noMore, {*gUIMgr, [] { localSettings().setItem(wanted, false); }}}},
				UIType::SysBox);
		return false;
	};
	// Installed after both handlers, so that errors in the very first steps are reported as well.
	machine_.installTab(Tab::of<gameFlowContext>());
	machine_.start();
}

void gameFlow::reset()
{
	// The old root has to end first; otherwise its final() could clear globals that the new s1 has
	// just set.
	machine_.stop();
	start(startsGame_);
}

void gameFlow::debugDisconnect()
{
	// Works as a switch: a connected socket is dropped, and the next call, finding it closed,
	// reconnects.
	auto &socket = gGameServer->gameSocket->socket;
	if (socket.isConnected())
		socket.disconnect();
	else
		gGameFlowContext->doReConnect();
}

// --- the root and its services

// Developers read the codes of refusals, unless they have hidden their tools to play as players do.
static bool showsErrorCodes()
{
	return developer::isBuild() && localSettings().getItem("System:CheatViewFlag-bool").toBool() &&
		   gSDKMgr->getClientMode() == SDKMgr::clientMode::Develop;
}

void gameFlowContext::s1()
{
	// Set before anything is created, so that services and the error handler can reach the root
	// during the steps below.
	gGameFlowContext = this;
	gIsReconnecting = false;
	makeManagers();
	native::logEvent("InitGameMgr");
	gUIContext = call<UIContext>("uiContext").get();
	native::logEvent("InitUIContext");
	gGameCtrl = call<GameCtrl>("gameCtrl").get();
	native::logEvent("InitGameCtrl");
	gGameGuide = call<GameGuide>("gameGuide").get();
	// Set only after gGameGuide has its value, since the function reads it at each call.
	gUiDeque->isGuiding = [] { return gGameGuide->hasGuide(); };
	native::logEvent("InitGameGuide");
	gGameUpdate = call<GameUpdate>("gameUpdate").get();
	gGameHDRes = call<GameHDRes>("gameHDRes").get();
	gGameFileMgr = call<GameFileMgr>("gameFileMgr").get();
	native::logEvent("InitGameUpdate");

	call<GameLogin>("gameLogin");
	gameLogin = getSub<GameLogin>("gameLogin");
	native::logEvent("InitGameLogin");
	gameLogin->wallClock = [] { return g_gameFlow->now(); };
	gameLogin->hasNetwork = native::hasNetwork;
	gameLogin->logEvent = [](std::string_view event) {
		native::logEvent(event);
		if (event == ZVKLogEventEnum::Login::GameServerSyncDataTimeout) // a server that lets players in and is silent then
			FirebaseCrashlytics::getInstance().allSet(
				"GameLogin:tabGameLoginData: ZVKLogEventEnum.Login.GameServerSyncDataTimeout");
	};
	// The hook below keeps this reference, so the login must not exchange its gameServer while the
	// hook is in place.
	GameServer &server = *gameLogin->gameServer;
	gameLogin->onConnected = [&server] {
		gUIContext->cleanEnterTime();
		// Worked out at each connection, so a changed setting takes effect with the next one.
		server.showsErrorCodes = showsErrorCodes();
	};
	server.showRequestLoading = ZadaDShowRequestLoading;
	server.showMsgTip = [](const std::string &text) { ZadaDShowMsgTip(text); };
	server.closeRequestLoading = ZadaDCloseRequestLoading;
}

void gameFlowContext::makeManagers()
{
	gGameMgr = call<GameMgr>("gameMgr").get();
	// Order matters: the managers of the BEFORE stage are started first, and only then are single
	// ones fetched by name.
	gGameMgr->call("tabMgrBefore", gGameMgr->tabMgr(Stage::BEFORE));
	gInputMgr = gGameMgr->getMgr<InputMgr>("InputMgr");
	gResMgr = gGameMgr->getMgr<ResMgr>("ResMgr");
	for (const char *unseen : {"heartbeat", "languageClientSyn"})
		gLoadingMgr->addToWhiteList(unseen);
}

void gameFlowContext::s2()
{
	// Without startsGame the services of s1 are up, but the game's own flow is not called.
	if (g_gameFlow->startsGame())
		call("s3", flow(this, &gameFlowContext::tabStartGame));
	FirebaseCrashlytics::getInstance().startGameSet();
}

void gameFlowContext::final()
{
	// Only the pointers are dropped, nothing is deleted here. gGamePlay is cleared along with them
	// although s1 does not set it.
	gameLogin = nullptr;
	way_ = nullptr;
	gGameFlowContext = nullptr;
	gGameMgr = nullptr;
	gInputMgr = nullptr;
	gResMgr = nullptr;
	gUIContext = nullptr;
	gGameCtrl = nullptr;
	gGameGuide = nullptr;
	gGamePlay = nullptr;
	gGameUpdate = nullptr;
	gGameHDRes = nullptr;
	gGameFileMgr = nullptr;
}

bool gameFlowContext::event(const Value &message)
{
	std::string_view name = message["name"].text();
	// Empty while the login screen is not open, which is why the branches below test it before
	// use.
	auto view = loginView();
	if (name == "SERVER_DISCONNECTED") {
		// The interface hears of the loss before the reconnect handling begins. This is the one
		// message answered with true; the others return false even when they were acted upon.
		gUIContext->notify(Value::table({{"name", name}}));
		onDisconnect(message);
		return true;
	}
	if (name == "LOGIN_FLOW") {
		log("login: " + message["flowName"].toText());
		if (message["flowName"] == "SyncUserData")
			FirebaseCrashlytics::getInstance().loginAuthSet();
		else if (message["flowName"] == "SyncUserDataOver")
			FirebaseCrashlytics::getInstance().loginDataSet();
		if (view)
			view->setFlowStep(message["flowName"].toText(), message["cfg"]);
	} else if (name == "LOGIN_START" && view) {
		view->startLogin();
	} else if (name == "LOGIN_ENTER_GAME") {
		enterGame();
	}
	return false;
}

void gameFlowContext::callTabOnUIContext(const Tab &tab, std::string_view name, bool needStop)
{
	// Ends a running tab of that name before the new one is called. The new tab belongs to
	// gUIContext, so it lives as long as the interface and not just as long as the caller.
	if (needStop)
		gUIContext->stop(name);
	gUIContext->call(name, tab);
}

void gameFlowContext::resetLoadingMgr()
{
	// May be called while there is no loading manager; then there is nothing to clear.
	if (gLoadingMgr)
		gLoadingMgr->clearLoading();
}

ViewRef<QXLoginView> gameFlowContext::loginView() const
{
	return gUIMgr->get<QXLoginView>();
}

} // namespace game
