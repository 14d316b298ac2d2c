#include "app/MyApp/MyApp.h"
#include "app/common/helpers/olderServices.h"
#include "app/common/localized/i18n.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/timeTrigger.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/nodePools.h"
#include "app/common/ui/uiDeque.h"
#include "app/constdef/LoadingDef.h"
#include "app/constdef/constValue.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/Native.h"
#include "app/game/gameFlow/QXLoginView.h"
#include "app/game/gameFlow/UIContext.h"
#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/AnnouncementCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/LinkCtrl.h"
#include "app/game/gameFlow/gameFlow.h"
#include "app/game/gameFlow/gamePlay.h"
#include "app/game/gameFlow/mgr/GameMgr.h"
#include "app/game/gameFlow/mgr/LoadingMgr.h"
#include "app/game/gameFlow/sdk/FirebaseCrashlytics.h"
#include "engine/base/AtEnd.h"
#include "engine/base/Log.h"
#include "engine/files/localSettingRead.h"

// The ways back after a lost link, a kick, a long silence of the player: in place, or over the login screen.
namespace game {

using LoginDef::LogoutReason;

namespace {

constexpr int RECONNECT_TIME_OUT_TO_MAIN = 1800; // seconds

void keepReason(int reason)
{
	localSettings().setItem("latest_logout_reason-integer", reason);
}

} // namespace

void gameFlowContext::onDisconnect(const Value &message)
{
	std::string type = message["disconnectType"].toText(), reason = message["reasonType"].toText();
	log("disconnected: " + type + " " + reason);
	if (g_gameFlow->isOnLogin) { // its requests fail, and it tells the player
		FirebaseCrashlytics::getInstance().onDisconnect();
		gameLogin->gameServer->msgCenter.handlerOnSocketClose();
		return;
	}
	if (std::exchange(g_gameFlow->isOnDisconnect, true))
		return;
	gGameGuide->checkStopGuide();
	native::offline();
	gUIMgr->disconnect();
	gameLogin->onDisconnect();
	gameLogin->gameServer->onDisconnect();
	if (hasCtrl<LinkCtrl>())
		ctrl<LinkCtrl>().stopPing();
	resetLoadingMgr();

	if (type == gDisconnectType::KICKED)
		call("kickout", flow(this, &gameFlowContext::tabKickedOut, reason));
	else if (type == gDisconnectType::INPUT_IDLE_TIME_OUT)
		call("inputTimeOut", flow(this, &gameFlowContext::tabInputTimeOut));
	else
		doReConnect(checkBackToLogin(), true);
}

Flow<> gameFlowContext::tabKickedOut(Context &c, std::string reason)
{
	bool isElsewhere = reason == gKickedReasonType::USER_LOGIN_IN_OTHER_DEVICE;
	int message = isElsewhere                                       ? 610007
				  : reason == gKickedReasonType::SERVER_MAINTENANCE ? 610008
				  : reason == gKickedReasonType::SEALED             ? 611023
																	: 610044;
	SystemBox box{.title = i18nt(160000), .showMsg = i18nt(message), .yes = i18nt("leave_the_game")};
	if (isElsewhere)
		box.no = i18nt(611025);
	SystemBoxes::Answer answer = co_await c.call("box", tabShowSystemCheckBox(box));
	if (answer == true)
		gApp->exit();
	else
		doReConnect(false, true);
}

Flow<> gameFlowContext::tabInputTimeOut(Context &c)
{
	gameLogin->gameServer->msgCenter.keepOpen();
	gameLogin->gameServer->disconnect();
	native::endChat(); // it would lie over the question
	SystemBox box{.title = i18nt(140259), .showMsg = i18nt(140249), .yes = i18nt(140250)};
	co_await c.call("box", tabShowSystemCheckBox(box)); // however it was closed: there is nothing to stay for
	bool isInBattle = isFighting();                     // it stands where he has left it, and goes on there
	if (!isInBattle)
		keepReason(LogoutReason::InputTimeOut);
	doReConnect(!isInBattle, true);
}

bool gameFlowContext::checkBackToLogin() const
{
	bool wasInBackground = gUIContext->getAppInBackgroudTime() > RECONNECT_TIME_OUT_TO_MAIN;
	bool wasDisconnected = gameLogin->getDisconnectInterval() > RECONNECT_TIME_OUT_TO_MAIN;
	if (wasDisconnected || wasInBackground)
		keepReason(wasDisconnected ? LogoutReason::DisconnectTimeOut : LogoutReason::BackgroundTimeOut);
	return wasDisconnected || wasInBackground;
}

void gameFlowContext::doReConnect(bool backToLogin, bool ignoreFlag)
{
	bool isUnderWay = !ignoreFlag && (g_gameFlow->isOnDisconnect || g_gameFlow->isOnLogin);
	if (bEnterGame && !isUnderWay)
		gameLogin->gameServer->msgCenter.keepOpen();
	else // they are the login's own, which tries again
		gameLogin->gameServer->msgCenter.handlerOnSocketClose();
	if (isUnderWay)
		return;
	stop("reConnect");
	call("reConnect", flow(this, &gameFlowContext::tabReConnect, backToLogin));
}

// Two at once would log in twice.
void gameFlowContext::takeWay(Context &c)
{
	if (Ref<vandoContext> former = std::exchange(way_, Ref<vandoContext>(&c)); former && former.get() != &c)
		former->stop();
}

Flow<> gameFlowContext::tabReConnect(Context &c, bool backToLogin)
{
	const std::string connecting = LoadingDef::Tag::Connect;
	AtEnd over{[connecting] {
		gIsReconnecting = false;
		if (gLoadingMgr)
			gLoadingMgr->closeLoading(connecting);
	}};
	co_await g_t::delay(0); // what this one follows may still be ending
	takeWay(c);
	if (!bEnterGame) {
		if (auto view = loginView())
			view->onRestore();
		ctrl<AnnouncementCtrl>().requestAnnounce();
		co_await c.call("login", flow(this, &gameFlowContext::tabGateAndLogin, LoginParam()));
		co_return;
	}
	if (backToLogin) {
		call("ReconnectBackToLogin", tabReLogin());
		co_return;
	}

	gLoadingMgr->showLoading({.tag = connecting});
	VersionAnswer version = co_await c.call("checkUpdate", gate_.tabOnlyCheckVersion());
	if (version.versionUpdateType == UpdateDef::VersionUpdateType::SMALL_VERSION_UPDATE && version.downInfo) {
		keepReason(LogoutReason::HasUpdate);
		call("logout", tabReLogin());
		co_return;
	}
	gIsReconnecting = true;
	gGameGuide->checkStopGuide();
	LoginParam param{.loginInfo = gameLogin->getLoginInfo()};
	co_await c.call("tabFreeGameData", flow(this, &gameFlowContext::tabFreeGameData, false));
	co_await c.call("login", tabLogin(param));
	if (!gameLogin->gameServer->isServerLogined) { // nobody has logged in, and the city has no way to try again
		if (!hasSub("ReconnectBackToLogin")) {     // which the login may have begun, for a reason of its own
			keepReason(LogoutReason::SDKLoginFail);
			call("ReconnectBackToLogin", tabReLogin());
		}
		co_return;
	}
	gUIMgr->restore(); // before the lost answers, or the screens would wipe out what these show
	co_await c.call("lostAnswers", flow(gameLogin->gameServer.get(), &GameServer::tabLostAnswers));
	send("MESSAGE_GUIDE_CHECK_ALL_GUIDE");
}

// --- back to the login screen

TabOf<void> gameFlowContext::tabReLogin(LoginParam param)
{
	return flow(this, &gameFlowContext::reLogin, std::move(param));
}

Flow<> gameFlowContext::reLogin(Context &c, LoginParam param)
{
	co_await g_t::delay(0); // whoever asked for this may still be ending
	takeWay(c);
	co_await c.call("tabFreeGame", flow(this, &gameFlowContext::tabFreeGame));
	gUIMgr->showBox("QXLoginView");
	if (auto view = loginView())
		view->onRestore();
	ctrl<AnnouncementCtrl>().requestAnnounce();
	co_await c.call("login", flow(this, &gameFlowContext::tabGateAndLogin, param));
}

static void stopWhatPlays()
{
	gGameGuide->stopPlot(); // first: its end lets a guide begin
	gGameGuide->stopGuide();
	gGamePlay->stopBattle();
	gGamePlay->stopHuntBattle();
	gameUtil::freeRewardTab(); // else it would go on when its popup closes
}

static void closeTips() // which closeAll() leaves where they are
{
	NodeList screens = gUIMgr->getRoot()->getChildren();
	for (auto &screen : screens)
		if (auto *tip = screen->has<basePanel>(); tip && tip->_uiType == UIType::Tip)
			gUIMgr->close(tip, true);
}

Flow<> gameFlowContext::tabFreeGame(Context &c)
{
	bEnterGame = false;
	gameLogin->gameServer->msgCenter.handlerOnSocketClose();
	gameLogin->gameServer->msgCenter.loseKept();
	stopWhatPlays();
	gUIMgr->closeAll(true);
	closeTips();
	gUIContext->stopAllSubs();
	stopWhatPlays(); // a screen that closes may have begun a story, a celebration or a fight
	native::endChat();
	gInstanceCacheMgr->clearCache();
	gUiDeque->clean(); // popups of who has played
	send("MESSAGE_USER_RELOAD");
	co_await c.call("tabFreeGameData", flow(this, &gameFlowContext::tabFreeGameData, true));
}

Flow<> gameFlowContext::tabFreeGameData(Context &c, bool backToLogin)
{
	gameLogin->gameServer->reInit();
	gUIContext->notify(Value::table({{"name", "SERVER_DISCONNECTED"}}));
	ZadaDReloginReleaseManagerData();
	gTimeTrigger->unregisterAllAuto();
	co_await c.call("tabMgrLogout", gGameMgr->tabMgrLogout());
	co_await c.call("tabCtrlLogout", gGameCtrl->tabCtrlLogout(backToLogin));
	clearMsgBoxStackData();
}

} // namespace game
