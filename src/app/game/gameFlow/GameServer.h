#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/game/gameFlow/GameSocket.h"
#include "app/game/gameFlow/MsgCenter.h"
#include "app/game/gameFlow/MsgPacker.h"
#include "app/game/gameFlow/clientProtoLoader.h"

#include <optional>

namespace game {

// What a request that a flow waits for has come to. Exactly one of the three.
struct RequestResult {
	Value content;
	std::optional<int> code; // of the answer; -1: refused, it was not sent; -999: the connection was lost
	bool isTimeout = false;
};

// The client's one road to the game server: numbers requests, refuses what may not be sent yet, shows that
// one waits and tells the player why something was refused.
//
// Callbacks get the decoded content (nothing when the message has no body) and the result code, 0 for
// success. A code other than 0 has already been shown: return, and otherwise take the content.
//
// Each is called once and with the truth, also when the link breaks before the answer has come: that is asked for again when the
// link is back. So nobody needs a clock of his own: after a while without an answer the link is cut, and all is known soon.
class GameServer : public vandoContext {
public:
	GameServer();
	using Callback = MsgCenter::Callback;
	using Session = std::optional<int64_t>; // none: refused
	STEPS(GameServer, s1, update, event, final)

	Session request(const Owner &owner, std::string_view pname, const Value &msg, Callback cb, bool notWaitingRes = false);
	Session request(std::string_view pname, const Value &msg = {}, bool notWaitingRes = false);
	// Answered by the push pname2.
	Session requestAsync(const Owner &owner, std::string_view pname, const Value &msg, std::string_view pname2, Callback cb);
	// For flows. With isForceTimeout only the time-out ends it.
	TabOf<RequestResult> tabRequest(const std::string &pname, const Value &msg = {}, std::optional<double> timeout = {},
									bool isForceTimeout = false);
	TabOf<RequestResult> tabRequestAsync(const std::string &pname, const Value &msg, const std::string &pname2,
										 std::optional<double> timeout = {});

	// For the way back after a broken link: the requests that it has left open are answered, as what the server has done, or as
	// lost.
	Flow<> tabLostAnswers(Context &c);

	// Every push of that name, until the next login's clean().
	void register_(const Owner &owner, std::string_view push, Callback cb) { msgCenter.register_(owner, push, std::move(cb)); }
	void unregister(std::string_view push) { msgCenter.unregister(push); }
	void unregister(int64_t of) { msgCenter.unregister(of); }

	void onConnectSuccess() { isServerConnected = true; }
	void onLoginSuccess() { isServerLogined = true; }
	void onDisconnect();
	void disconnect();
	void reInit(); // ready for a new connection; the sessions go on counting
	void clean();

	int64_t session = 0; // the last one given out
	const int64_t run;   // tells the server which client counts them
	bool isServerConnected = false, isServerLogined = false;
	Ref<GameSocket> gameSocket;
	game::clientProtoLoader clientProtoLoader;
	MsgPacker msgPacker;
	MsgCenter msgCenter{*this};

	// What the screen shows of it.
	std::function<void(int64_t session, const std::string &pname)> showRequestLoading, closeRequestLoading;
	std::function<void(const std::string &text)> showMsgTip; // why something was refused
	bool showsErrorCodes = false;                            // for developers

private:
	class Request;
	void s1();
	void update(double seconds);
	bool event(const Value &message);
	void final();
	void onPackage(std::string_view package);
	void onUserData(int code) const;
	bool mayCall(const char *operation, std::string_view pname) const;
	void send(std::string_view pname, const Value &msg);
	void closeLoading(int64_t of);

	std::map<int64_t, std::string> loading_; // requests during which the waiting sign is shown, by session
};

extern GameServer *gGameServer;

} // namespace game
