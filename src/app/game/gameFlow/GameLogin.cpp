/*
 * Takes the player from a host and port to a loaded game: connect, authenticate, load the data,
 * each awaited in turn by one coroutine that returns at the first step that fails. On the way it
 * sends its stages upward and reports events to an optional hook. It also tells the request layer
 * it owns how far it has come, because that decides which requests may go out.
 */
#include "app/game/gameFlow/GameLogin.h"

#include "app/constdef/LoginDef.h"
#include "app/constdef/constValue.h"
#include "app/game/gameFlow/sdk/userSDKManager.h"

#include <chrono>

namespace game {

using LoginDef::LoginResult;

namespace {

constexpr double loadDataTimeout = 60;

int64_t systemSeconds()
{
	return std::chrono::duration_cast<std::chrono::seconds>(std::chrono::system_clock::now().time_since_epoch()).count();
}

} // namespace

void tellLoginFlow(Context &c, const char *flowName, const Value &cfg)
{
	c.upwardNotify(Value::table({{"name", "LOGIN_FLOW"}, {"flowName", flowName}, {"cfg", cfg}}));
}

void GameLogin::s1()
{
	// A clock set before this step is kept, so later calls need no check.
	if (!wallClock)
		wallClock = systemSeconds;
	call<GameServer>("gameServer");
	gameServer = getSub<GameServer>("gameServer");
	gGameServer = gameServer.get();
}

void GameLogin::final()
{
	gameServer = nullptr; // it knows its parent, and would keep it
}

void GameLogin::setLoginInfoLang(const Value &lang)
{
	if (loginInfo && lang)
		loginInfo.set("lang", lang);
}

void GameLogin::onDisconnect()
{
	// Only the first loss counts: with losses at 100 and 130 and no connection between, the
	// interval at 150 is 50 seconds, not 20.
	if (!disconnectTime_)
		disconnectTime_ = wallClock();
}

int64_t GameLogin::getDisconnectInterval() const
{
	// A wall clock can be set back; the interval is then 0.
	return disconnectTime_ ? std::max<int64_t>(0, wallClock() - *disconnectTime_) : 0;
}

void GameLogin::report(const char *what) const
{
	if (logEvent)
		logEvent(what);
}

void GameLogin::reportFailure(const char *withoutNetwork, const char *otherwise) const
{
	// Without the hasNetwork hook, the network counts as present.
	report(hasNetwork && !hasNetwork() ? withoutNetwork : otherwise);
}

Flow<GameLogin::Outcome> GameLogin::tabGameLogin(Context &c, std::string host, int port)
{
	tellLoginFlow(c, "ConnectServer");
	report("GameServerConnect");
	std::string connected = co_await c.call("connect", gameServer->gameSocket->tabConnect(host, port));
	if (connected != "TCP_CONNECTED") {
		reportFailure("GameServerConnectNetErr", "GameServerConnectSvrErr");
		tellLoginFlow(c, "ConnectServerFail");
		co_return {.result = LoginResult::CONNECT_FAILED};
	}

	report("GameServerConnectSuccess");
	tellLoginFlow(c, "Auth");
	report("GameServerAuth");
	// Must come before the request, or even "loginauth" would be refused with -1.
	gameServer->onConnectSuccess();
	// Awaited only further down, so that the disconnect time is cleared and onConnected called
	// without waiting for the answer.
	auto auth = c.call("auth", tabGameLoginAuth());
	clearDisconnectFlagTime();
	if (onConnected)
		onConnected();
	RequestResult answer = co_await auth;
	if (answer.code != 0) {
		reportFailure("GameServerAuthNetErr", "GameServerAuthFail");
		tellLoginFlow(c, "AuthFail");
		// A time-out has no code, which differs from 0 too, and is passed on as linkLost.
		int code = answer.code.value_or(MsgCenter::linkLost);
		co_return {.result = LoginResult::AUTH_FAILED, .code = code, .userList = answer.content["userList"]};
	}

	loginInfo.set("former", loginInfo["account"]); // a link that breaks is mended without a question
	report("GameServerAuthSuccess");
	tellLoginFlow(c, "SyncUserData"); // makes the controllers that take the pushes; they may not ask anything yet
	report("GameServerSyncData");
	gameServer->onLoginSuccess();
	RequestResult data = co_await c.call("data", tabGameLoginData(c));
	if (data.code == MsgCenter::linkLost) {
		tellLoginFlow(c, "SyncUserDataFail");
		co_return {.result = LoginResult::LOGIN_DATA_FAILED};
	}
	// No code means that the time ran out. The flags are lowered by hand here, so that mayCall()
	// refuses requests until the next connection.
	if (!data.code) {
		gameServer->onDisconnect();
		tellLoginFlow(c, "SyncUserDataFail");
		co_return {.result = LoginResult::LOGIN_DATA_TIMEOUT};
	}
	tellLoginFlow(c, "SyncUserDataOver");
	co_return {.isSuccess = true, .result = LoginResult::LOGIN_SUCCESS};
}

TabOf<RequestResult> GameLogin::tabGameLoginAuth()
{
	int longest = UserSDKManager::isAR() ? gConstValue::GAME_LOGIN_TIME_OUT_AR : gConstValue::GAME_LOGIN_TIME_OUT;
	// A copy, so that the run number doesn't stay in loginInfo.
	Value asked = loginInfo.clone();
	asked.set("run", gameServer->run);
	return gameServer->tabRequest("loginauth", asked, longest);
}

Flow<RequestResult> GameLogin::tabGameLoginData(Context &c)
{
	auto request = gameServer->tabRequestAsync("loadData", {}, "playerLoaddataEnd", loadDataTimeout);
	RequestResult data = co_await c.call("loadData", request);
	if (data.code == MsgCenter::linkLost)
		report("GameServerSyncDataNetErr");
	else if (!data.code)
		reportFailure("GameServerSyncDataNetErr", "GameServerSyncDataTimeout");
	co_return data;
}

} // namespace game
