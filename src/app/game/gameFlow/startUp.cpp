/*
 * Runs the start as a chain of coroutines: tabStartGame() awaits the init, then the gate with the
 * login, and only then starts the download of large files. The init first awaits the preload,
 * which brings up the SDK and gamePlay. The gate repeats update and announcement until no
 * announcement has been shown, then logs in. A step called without co_await runs beside the ones
 * after it, and an awaited one holds up all that follow.
 */
#include "app/MyApp/MyApp.h"
#include "app/common/ConfigManager.h"
#include "app/common/tabMachine/g_t.h"
#include "app/game/gameFlow/ExpansionStep.h"
#include "app/game/gameFlow/MainScene.h"
#include "app/game/gameFlow/Native.h"
#include "app/game/gameFlow/QXLoginView.h"
#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/AnnouncementCtrl.h"
#include "app/game/gameFlow/gameFlow.h"
#include "app/game/gameFlow/gamePlay.h"
#include "app/game/gameFlow/mgr/GameMgr.h"
#include "app/game/gameFlow/mgr/ResMgr.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "app/game/gameFlow/sdk/NotifyMgr.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "app/game/gameFlow/update/GameHDRes.h"
#include "app/game/gameFlow/update/versions.h"
#include "engine/base/AtEnd.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"
#include "engine/files/localSettingRead.h"
#include "engine/media/DeviceFacts.h"
#include "engine/node/Director.h"
#include "engine/text/Fonts.h"

// From the first screen to the login.
namespace game {

namespace {

// A language that can't be set is reported and the start goes on.
void setLanguage(void (*set)())
{
	try {
		set();
	} catch (const std::exception &problem) {
		reportTrouble(std::string("the language can't be set: ") + problem.what());
	}
}

// Builds of that channel have had their large files within the game since then.
bool hasStoreFile()
{
	// True for Android except channel "kel" from base version 2.4.001 on.
	return device().platform == "android" && (gSDKMgr->getAppChannel() != "kel" || gSDKMgr->isBaseVersionLessThan("2.4.001"));
}

// "1.11.001" as 111001.
int64_t digitsOf(const Value &version)
{
	std::string digits = version.toText();
	std::erase(digits, '.');
	return Value(digits).toWhole();
}

} // namespace

Flow<> gameFlowContext::tabStartGame(Context &c)
{
	takeWay(c);
	co_await c.call("init", flow(this, &gameFlowContext::tabInitForGame));
	gGameUpdate->makeSureVersion();
	co_await c.call("gate", flow(this, &gameFlowContext::tabGateAndLogin, LoginParam()));
	// Called on gGameHDRes and not on this context, so the download belongs to that object.
	gGameHDRes->call("startAutoHDRes", gGameHDRes->tabStartAutoHDRes());
}

Flow<> gameFlowContext::tabInitForGame(Context &c)
{
	localSettings().setItem("ad_init_flag-bool", false);
	co_await c.call("preload", flow(this, &gameFlowContext::tabPreInitForGame));
	setLanguage([] { gConfig->setLanguage({}, false, true); });
	native::logEvent("SetLanguage");
	// A beta build skips both: the reviewing state isn't passed on and no address is chosen here.
	if (!native::isBeta()) {
		gGameSDK->setGameReviewing(gSvrConfig->isReviewing);
		gSvrConfig->chooseAddress();
	}
	native::logEvent("InitSvrCfg");
	soundAux->init();
	native::logEvent("InitSound");
	gResMgr->initDeviceInfo();
	co_await g_t::delay(0.0001);
	for (const char *font : {"fonts/Noto Serif.ttf", "fonts/Poppins-Regular.ttf", "fonts/NotoSansSC-Regular.ttf"})
		fonts().setBaseLineRatio(font, 0.26);
	native::logEvent("SetFont");

	// those who were there before the link was register for its messages now
	c.call("tabMgrBefore", gGameMgr->tabMgr(Stage::BEFORE));
	c.call("tabCtrlBefore", gGameCtrl->tabCtrlBefore());
	native::logEvent("InitBeforeCtrl");
	// The scene has to be a MainScene by now; the result of as() isn't checked.
	director().scene().as<MainScene>()->createCheatView();
	if (auto view = loginView())
		view->onRestore();
	native::logEvent("CreateLoginView");
	co_await c.call("packageDeprecateCheck", flow(this, &gameFlowContext::tabCheckPackageDeprecated));
	// Only asks; the answer is awaited in tabAnnouncementView(), so the request has to be out
	// before the gate.
	ctrl<AnnouncementCtrl>().requestAnnounce();
	if (localSettings().getItem("cheat_stop_on_start-bool"))
		co_await c.call("cheatOver", tabShowSystemCheckBox({.title = "测试", .showMsg = "", .yes = "调试中断"}));
}

Flow<> gameFlowContext::tabPreInitForGame(Context &c)
{
	setLanguage([] { gConfig->setLanguagePre(); });
	// When the config couldn't be read, its 0 is no reason to delete, and the folder stays.
	if (gSvrConfig->LOWD_PACKAGE == 0 && !gSvrConfig->isUnreadable)
		files().removeFolder(files().writablePath() + "hdPackage");
	if (auto view = loginView())
		view->startUpdate();
	call<GameSDK>("gameSDK");
	native::logEvent("InitSDK");
	if (hasStoreFile()) {
		// Looks every 0.1 seconds whether the SDK has set bIsUpateInited. The conditions are
		// checked anew each round, so the wait also ends when the updateListener is gone.
		while (!gSvrConfig->gDF_USE_AAB && !gGameSDK->bIsUpateInited &&
			   gGameSDK->hasSub("updateListener")) // else there is no such store
			co_await g_t::delay(0.1);
		co_await c.call("obbLoadOver1", tabObbUpdate(boxes_));
	}
	ctrl<NotifyMgr>().registerService();
	gGamePlay = call<gamePlay>("gamePlay").get();
	native::logEvent("InitGamePlay");
	gResMgr->startWatchBattleMemory();
	// Set after gGamePlay and the services above, so whoever sees it true can count on them having
	// been started.
	bPreloadOver = true;
	if (auto view = loginView())
		view->preInitEnd();
	co_return;
}

// Tells developers whose build is too old for the data they play with.
Flow<> gameFlowContext::tabCheckPackageDeprecated(Context &c)
{
	if (native::getClientMode() == native::ClientMode::Release)
		co_return;
	// The box comes only if the manifest can be decoded, is marked deprecated and has a higher
	// number than the installed version: 1.11.002 against 1.11.001 is 111002 against 111001 and
	// asks, while equal versions don't.
	auto wanted = Json::decode(files().read("tempVersion/version.manifest"));
	if (!wanted || !wanted.value["deprecated"].toBool() || digitsOf(wanted.value["version"]) <= digitsOf(versions::installed()))
		co_return;
	SystemBox box{.title = "内部测试",
				  .showMsg = "底层有更新，请大佬们重新下包以保证最新体验（备注：需要删包，不然本地标记有残留,会一直提示)",
				  .yes = "去下载(需要删包)",
				  .no = "我要继续玩"};
	SystemBoxes::Answer wants = co_await c.call("box", tabShowSystemCheckBox(box));
	// Any answer but yes lets the game go on.
	if (wants != true)
		co_return;
	native::openPage(gSvrConfig->buildPage);
	if (device().platform == "android") // it can't be replaced while it runs
		gApp->exit();
}

// --- before every login

Flow<> gameFlowContext::tabGateAndLogin(Context &c, LoginParam param)
{
	// Counts the ways under way at the same time. AtEnd takes this one off again however the
	// coroutine ends, also when it is dropped halfway.
	waysToLogin_++;
	AtEnd over{[this] { waysToLogin_--; }};
	co_await c.call("tabUpdate", gate_.tabUpdate());
	co_await c.call("announcement", boxes_.tabInTurn(flow(this, &gameFlowContext::tabAnnouncementView)));
	// The flag is cleared before each round and set again only if tabAnnouncementView() shows a
	// view. With one announcement first and none after it, the body runs once: it asks again,
	// updates again, finds no view, and the login follows.
	while (std::exchange(bIsShowAnnouncementView, false)) { // until the maintenance is over; the player may have read for long
		// The answer to the earlier request is used up, and the maintenance may be over by now, so
		// a new one is needed.
		ctrl<AnnouncementCtrl>().requestAnnounce();
		co_await c.call("tabUpdateAgain", gate_.tabUpdate());
		co_await c.call("announcementAgain", boxes_.tabInTurn(flow(this, &gameFlowContext::tabAnnouncementView)));
	}
	co_await c.call("tabLogin", tabLogin(param));
}

Flow<> gameFlowContext::tabAnnouncementView(Context &c)
{
	auto &announcement = ctrl<AnnouncementCtrl>();
	co_await c.call("answer", announcement.tabWaitAnswer());
	// Has to come before checkShow(), which is asked right after for the view.
	announcement.setCanShow(true);
	auto view = announcement.checkShow();
	// Without a view the flag stays false, which ends the loop in tabGateAndLogin().
	if (!view)
		co_return;
	bIsShowAnnouncementView = true;
	co_await c.call("close", view->tabWaitClose2());
}

} // namespace game
