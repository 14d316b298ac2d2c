#include "app/common/ConfigManager.h"
#include "app/game/gameFlow/Native.h"
#include "app/game/gameFlow/QXLoginView.h"
#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "app/game/gameFlow/gameFlow.h"
#include "app/game/gameFlow/mgr/GameMgr.h"
#include "engine/base/Log.h"
#include "engine/files/localSettingRead.h"

// From the first screen to the login.
namespace game {

Flow<> gameFlowContext::tabStartGame(Context &c)
{
	co_await c.call("init", flow(this, &gameFlowContext::tabInitForGame));
	co_await c.call("gate", flow(this, &gameFlowContext::tabGateAndLogin, LoginParam()));
}

Flow<> gameFlowContext::tabInitForGame(Context &c)
{
	engine::localSettings().setItem("ad_init_flag-bool", false);
	co_await c.call("preload", flow(this, &gameFlowContext::tabPreInitForGame));
	try {
		gConfig->setLanguage({}, false, true);
	} catch (const std::exception &problem) {
		engine::log(std::string("the language can't be set: ") + problem.what());
	}
	native::logEvent("SetLanguage");

	// those who were there before the link was register for its messages now
	c.call("tabMgrBefore", gGameMgr->tabMgr(Stage::BEFORE));
	c.call("tabCtrlBefore", gGameCtrl->tabCtrlBefore());
	native::logEvent("InitBeforeCtrl");
	if (auto view = loginView())
		view->onRestore();
	native::logEvent("CreateLoginView");
}

Flow<> gameFlowContext::tabPreInitForGame(Context &)
{
	if (auto view = loginView())
		view->startUpdate();
	bPreloadOver = true;
	if (auto view = loginView())
		view->preInitEnd();
	co_return;
}

// Before every login: is there a newer version, does the server have something to say?
Flow<> gameFlowContext::tabGateAndLogin(Context &c, LoginParam param)
{
	co_await c.call("tabUpdate", flow(this, &gameFlowContext::tabUpdate));
	co_await c.call("tabLogin", tabLogin(param));
}

Flow<> gameFlowContext::tabUpdate(Context &)
{
	auto view = loginView();
	if (!view)
		co_return;
	view->startUpdate();
	view->endUpdate();
	view->startGame();
	view->onRestore();
}

} // namespace game
