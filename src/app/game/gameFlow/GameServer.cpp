/*
 * Numbers the client's requests, sends them through the socket child and brings the answers back
 * to whoever asked. On the way out, two state flags are checked, the next session is taken, and
 * the encoded message is packed and sent. On the way in, event() feeds the socket's bytes to the
 * unpacker, whose handler decodes each package, limits its numbers and gives it to the message
 * centre. Flows use the nested Request, which turns a callback into the output of a child. The
 * login raises the flags one after the other, and onDisconnect() lowers both.
 */
#include "app/game/gameFlow/GameServer.h"

#include "app/common/read/errorCodeRead.h"
#include "app/common/tabMachine/g_t.h"
#include "engine/base/Log.h"
#include "engine/files/localSettingRead.h"

#include <algorithm>
#include <limits>
#include <random>

namespace game {

GameServer *gGameServer = nullptr;

// One request that a flow waits for. What it leaves open when it is stopped, it takes back.
class GameServer::Request : public vandoContext {
public:
	STEPS(Request, s1, s3, event, final)
	struct What {
		Ref<GameServer> server;
		std::string pname, pname2; // pname2: the push that answers it
		Value msg;
		std::optional<double> timeout;
		bool isForceTimeout = false;
	};
	explicit Request(What what) : what_(std::move(what)) {}

private:
	void s1()
	{
		auto answered = [this](const Value &content, int code) {
			// A forced time-out ignores the answer and leaves isAnswered_ false, so final() still
			// takes the request back.
			if (what_.isForceTimeout)
				return;
			// Set before finish(), whose stop() leads to final(): that would otherwise take back a
			// request already answered.
			isAnswered_ = true;
			finish({.content = content, .code = code});
		};
		bool isAsync = !what_.pname2.empty();
		session_ = isAsync ? what_.server->requestAsync(*this, what_.pname, what_.msg, what_.pname2, answered)
						   : what_.server->request(*this, what_.pname, what_.msg, answered);
		// Only a refused request() ends here at once; a requestAsync() without a session still
		// goes on to the time-out below.
		if (!session_ && !isAsync)
			finish({.code = -1});
		else if (what_.timeout)
			call("s2", g_t::delay(*what_.timeout));
	}
	// The delay runs under the name s2, so this is the step after it: the time is up.
	void s3() { finish({.isTimeout = true}); }
	void finish(const RequestResult &result)
	{
		output(result);
		stop();
	}
	void final()
	{
		if (!session_ || isAnswered_)
			return;
		what_.server->unregister(*session_); // a late answer finds nobody
		what_.server->closeLoading(*session_);
	}

	What what_;
	Session session_;
	bool isAnswered_ = false;
};

// Widened before 1 is added, so the largest 32-bit value gives 4294967296 instead of wrapping
// round to 0.
GameServer::GameServer() : run(int64_t(std::random_device{}()) + 1) {}

void GameServer::s1()
{
	msgCenter.setUserDataHandle([this](int code) { onUserData(code); });
	msgCenter.setAnswerHandle([this](int64_t of) { closeLoading(of); });
	msgPacker.setMsgHandle([this](std::string_view package) { onPackage(package); });
	call<GameSocket>("gameSocket");
	gameSocket = getSub<GameSocket>("gameSocket");
}

void GameServer::update(double seconds)
{
	constexpr double patience = 20;
	// wait() stands first so that it gets the seconds of each update before the login too; only
	// the cut depends on the login.
	if (msgCenter.wait(seconds) < patience || !isServerLogined)
		return;
	log("GameServer: no answer for too long, the link is cut");
	// Only marks the socket as cut. Its next poll() reports the end as if the server had closed
	// it, and event() does the rest; the socket's own disconnect() would be silent.
	gameSocket->socket.disconnect();
}

void GameServer::final()
{
	// If another server has taken over the global, it stays.
	if (gGameServer == this)
		gGameServer = nullptr;
	clean();
	gameSocket = nullptr; // it knows its parent, and would keep it
}

bool GameServer::mayCall(const char *operation, std::string_view pname) const
{
	// The connection is checked first, so without one even "loginauth" is refused.
	if (!isServerConnected)
		log(std::string("GameServer:") + operation + " self.isServerConnected = false");
	else if (!isServerLogined && pname != "loginauth")
		log(std::string("GameServer:") + operation + " not login auth and self.isServerLogined = false");
	else
		return true;
	return false;
}

void GameServer::send(std::string_view pname, const Value &msg)
{
	// Encodes with the current session, so the caller must have raised it before.
	gameSocket->send(msgPacker.pack(clientProtoLoader.clientRequest(pname, msg, session)));
}

GameServer::Session GameServer::request(const Owner &owner, std::string_view pname, const Value &msg, Callback cb,
										bool notWaitingRes)
{
	if (!mayCall("request", pname))
		return {};
	// The number is spent even if the encoding fails, so sessions may have gaps.
	session++;
	std::string package = clientProtoLoader.clientRequest(pname, msg, session);
	if (package.empty()) // nothing is called so, and the log has said it
		return {};
	// Registered before it is sent, so that the answer can't come to an unknown session.
	msgCenter.registerRequest(owner, session, std::move(cb));
	gameSocket->send(msgPacker.pack(package));
	if (!notWaitingRes && showRequestLoading) {
		loading_.emplace(session, pname);
		showRequestLoading(session, std::string(pname));
	}
	return session;
}

GameServer::Session GameServer::request(std::string_view pname, const Value &msg, bool notWaitingRes)
{
	// The null callback is registered all the same, unlike in requestAsync(), which registers
	// nothing without one.
	return request(*this, pname, msg, nullptr, notWaitingRes);
}

GameServer::Session GameServer::requestAsync(const Owner &owner, std::string_view pname, const Value &msg,
											 std::string_view pname2, Callback cb)
{
	if (!mayCall("requestAsync", pname))
		return {};
	session++;
	if (cb)
		msgCenter.registerRequest(owner, session, std::move(cb), pname2);
	send(pname, msg);
	return session;
}

TabOf<RequestResult> GameServer::tabRequest(const std::string &pname, const Value &msg, std::optional<double> timeout,
											bool isForceTimeout)
{
	return Tab::of<Request>(Request::What{this, pname, {}, msg, timeout, isForceTimeout});
}

TabOf<RequestResult> GameServer::tabRequestAsync(const std::string &pname, const Value &msg, const std::string &pname2,
												 std::optional<double> timeout)
{
	return Tab::of<Request>(Request::What{this, pname, pname2, msg, timeout});
}

Flow<> GameServer::tabLostAnswers(Context &c)
{
	Value sessions = Value::list();
	for (int64_t lost : msgCenter.kept())
		sessions.push(lost);
	if (sessions.empty())
		co_return;
	Value asked = Value::table({{"sessions", sessions}});
	RequestResult told = co_await c.call("ask", tabRequest("lostAnswers", asked));
	// With these two codes the question itself got no answer, so the sessions stay kept.
	if (told.code != MsgCenter::notSent && told.code != MsgCenter::linkLost) // else the next link tells
		msgCenter.loseKept();
}

bool GameServer::event(const Value &message)
{
	const Value &name = message["name"];
	if (name == "TCP_DATA") {
		if (!msgPacker.unpack(message["data"].text()))
			gameSocket->socket.disconnect();
		return true;
	}
	// Only logged, and left to others by returning false; TCP_CLOSED, which the socket sends right
	// after it, does the work.
	if (name == "TCP_CLOSE")
		log("GameServer: TCP_CLOSE");
	if (name != "TCP_CLOSED")
		return false;
	// The flags fall before the parent hears of it, so a handler that sends at once is refused.
	onDisconnect();
	upwardNotify(Value::table({{"source", "GameServer"}, {"name", "SERVER_DISCONNECTED"}, {"disconnectType", "LOST_CONNECT"}}));
	return true;
}

// Numbers beyond all sense would overflow as soon as something is counted on with them, and so would the last ones of an int.
// A server's ids must stay below `most`, too: larger ones would all become the same.
static int64_t soundNumber(int64_t number)
{
	constexpr int64_t most = 1'000'000'000'000'000, lastInt = std::numeric_limits<int>::max(), room = 1'000'000;
	// 2147483647 becomes 2146483647, and -2147483648 becomes -2146483647, which leaves a million
	// to count on. At the upper end only the very last int is moved: 2147483646 stays.
	if (number == lastInt || (number < room - lastInt && number >= -lastInt - 1))
		return number < 0 ? room - lastInt : lastInt - room;
	// Larger numbers pass up to the limit: 3000000000 stays, while 5000000000000000000 becomes
	// 1000000000000000.
	return std::clamp(number, -most, most);
}

// Relies on a Value passed by copy sharing its table, since nothing is returned to the caller.
static void cutNumbers(Value record)
{
	for (auto [key, value] : record.entries())
		if (value.isTable() || value.isList())
			cutNumbers(value);
		else if (value.isWhole() && soundNumber(value.toWhole()) != value.toWhole())
			record.set(key, soundNumber(value.toWhole()));
}

void GameServer::onPackage(std::string_view package)
{
	auto message = clientProtoLoader.read(package);
	if (!message.error.empty()) {
		// Only this package is dropped and the link stays, whereas bytes that can't be unpacked
		// cut it.
		reportTrouble("GameServer: a package is passed over: " + message.error);
		return;
	}
	cutNumbers(message.content);
	msgCenter.handle(message);
}

void GameServer::onUserData(int code) const
{
	if (code == 0)
		return;
	log("GameServer: result code " + std::to_string(code));
	// These two codes are logged but get no tip here.
	if (code == MsgCenter::userSealed || code == MsgCenter::notInWhitelist || !showMsgTip)
		return;
	std::string tip = errorCodeRead::getTip(code, showsErrorCodes || localSettings().getItem("Game:Guide:SwitchErrorCode-bool"));
	if (!tip.empty())
		showMsgTip(tip);
}

void GameServer::closeLoading(int64_t of)
{
	// Taken out before the hook is called, so closing the same session twice calls it once.
	auto shown = loading_.extract(of);
	if (shown && closeRequestLoading)
		closeRequestLoading(of, shown.mapped());
}

void GameServer::onDisconnect()
{
	// Lowers the flags and nothing else; open requests and waiting signs are left to clean().
	isServerConnected = isServerLogined = false;
}

void GameServer::disconnect()
{
	if (gameSocket)
		gameSocket->disconnect();
	clean();
}

void GameServer::reInit()
{
	onDisconnect(); // so that nobody who hears of it asks again at once
	// Comes before disconnect(), whose clean() also clears the message centre.
	msgCenter.handlerOnSocketClose();
	disconnect();
	if (gameSocket)
		gameSocket->initSocket();
}

void GameServer::clean()
{
	onDisconnect();
	msgCenter.clean();
	msgPacker.clean();
	// Asked after msgCenter.clean(), so the loader gets the sessions still kept then.
	clientProtoLoader.clean(msgCenter.kept());
	// Starts from begin() each time, because closeLoading() erases the entry and a range loop
	// would lose its place.
	while (!loading_.empty()) // the way to the login would stay covered
		closeLoading(loading_.begin()->first);
}

} // namespace game
