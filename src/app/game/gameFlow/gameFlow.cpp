#include "app/game/gameFlow/gameFlow.h"

#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/LoginDef.h"
#include "app/game/gameFlow/QXLoginView.h"
#include "app/game/gameFlow/UIContext.h"
#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "app/game/gameFlow/mgr/GameMgr.h"
#include "engine/base/Log.h"

namespace game {

gameFlow *g_gameFlow = nullptr;
gameFlowContext *gGameFlowContext = nullptr;
ServerConfig *gSvrConfig = nullptr;

using LoginDef::LoginResult;

// --- the machine

gameFlow::gameFlow() { g_gameFlow = this; }

gameFlow::~gameFlow()
{
	machine_.stop();
	g_gameFlow = nullptr;
	gGameFlowContext = nullptr;
	gGameMgr = nullptr;
	gUIContext = nullptr;
	gGameCtrl = nullptr;
}

void gameFlow::start(bool startsGame)
{
	startsGame_ = startsGame;
	machine_.installTab(Tab::of<gameFlowContext>());
	machine_.start();
}

void gameFlow::reset()
{
	machine_.stop();
	start(startsGame_);
}

// --- the root

void gameFlowContext::s1()
{
	gGameFlowContext = this;
	gGameMgr = static_cast<GameMgr *>(call<GameMgr>("gameMgr").context.get());
	gGameMgr->call("tabMgrBefore", gGameMgr->tabMgr(Stage::BEFORE));
	gUIContext = static_cast<UIContext *>(call<UIContext>("uiContext").context.get());
	gGameCtrl = static_cast<GameCtrl *>(call<GameCtrl>("gameCtrl").context.get());
	gameLogin = Ref<GameLogin>(static_cast<GameLogin *>(call<GameLogin>("gameLogin").context.get()));
}

void gameFlowContext::s2()
{
	if (g_gameFlow->startsGame())
		call("s3", flow(this, &gameFlowContext::tabStartGame));
}

bool gameFlowContext::event(const Value &message)
{
	std::string_view name = message["name"].text();
	if (name == "LOGIN_FLOW") {
		engine::log("login: " + message["flowName"].toText());
		if (auto view = loginView())
			view->setFlowStep(message["flowName"].toText());
	} else if (name == "LOGIN_START") {
		if (auto view = loginView())
			view->startLogin();
	} else if (name == "LOGIN_ENTER_GAME") {
		enterGame();
	}
	return false;
}

void gameFlowContext::callTabOnUIContext(const Tab &tab, std::string_view name, bool needStop)
{
	if (needStop)
		gUIContext->stop(name);
	gUIContext->call(name, tab);
}

engine::ViewRef<QXLoginView> gameFlowContext::loginView() const { return gUIMgr->get<QXLoginView>(); }

void gameFlowContext::enterGame()
{
	if (auto view = loginView())
		view->enterGame();
	bEnterGame = true;
}

// --- from the first scene to the city

Flow<> gameFlowContext::tabStartGame(Context &c)
{
	if (auto view = loginView()) {
		view->preInitEnd();
		view->startGame();
	}
	co_await c.call("login", flow(this, &gameFlowContext::tabLogin));
}

Flow<> gameFlowContext::tabLogin(Context &c)
{
	for (;;) {
		auto outcome = co_await c.call("variant", flow(this, &gameFlowContext::tabDevLogin));
		if (outcome.isSuccess) {
			c.upwardNotify(Value::table({{"name", "LOGIN_ENTER_GAME"}}));
			co_return;
		}
		if (auto view = loginView())
			view->onRestore();
		gameLogin->gameServer->reInit();
	}
}

Flow<GameLogin::Outcome> gameFlowContext::tabDevLogin(Context &c)
{
	auto view = loginView();
	if (!view) {
		co_await c.call("noLoginScreen", g_t::tabError());
		co_return GameLogin::Outcome();
	}
	std::string account = co_await c.call("account", view->tabGetDevLoginInfo());
	c.upwardNotify(Value::table({{"name", "LOGIN_START"}}));
	gameLogin->setLoginInfo(Value::table({{"account", account}, {"sdkToken", "test"}, {"serverid", 1}}));
	co_return co_await c.call("server", flow(this, &gameFlowContext::tabGameLogin, gSvrConfig->ip, gSvrConfig->port));
}

Flow<GameLogin::Outcome> gameFlowContext::tabGameLogin(Context &c, std::string host, int port)
{
	// the EARLY controllers register for the pushes of "loadData" before it goes out
	Tab early{{"s1", [this, host, port](Context &steps) { steps.call("s2", flow(gameLogin.get(), &GameLogin::tabGameLogin, host, port), {"a1"}); }},
			  {"s2_event",
			   [](Context &steps, const Value &message) {
				   if (message["name"] == "LOGIN_FLOW" && message["flowName"] == "SyncUserData") {
					   steps.call("tabMgrEarly", gGameMgr->tabMgr(Stage::EARLY));
					   steps.call("tabCtrlEarly", gGameCtrl->tabCtrlEarly());
				   }
				   return false;
			   }},
			  {"s3", [](Context &steps) { steps.output(steps.v["a1"]); }}};
	auto outcome = co_await c.call("steps", TabOf<GameLogin::Outcome>(early));
	if (!outcome.isSuccess)
		co_return outcome;
	co_await c.call("tabMgrEnterGame", gGameMgr->tabMgr(Stage::ENTERGAME));
	co_await c.call("enterGame", gGameCtrl->tabCtrlEnterGame());
	co_await c.call("tabMgrDelay", gGameMgr->tabMgr(Stage::DELAY));
	co_await c.call("tabCtrlDelay", gGameCtrl->tabCtrlDelay());
	co_return outcome;
}

} // namespace game
