#pragma once

#include "app/game/gameFlow/GameServer.h"

namespace game {

// Logs in at the game server, in three steps: connect, "loginauth", and "loadData", which the server
// answers with the whole kingdom and the push "playerLoaddataEnd".
//
// Each step goes upward as {name = "LOGIN_FLOW", flowName}, a key of LoginFlowConfig. It owns the request
// layer, and the root flow keeps it for the whole run.
class GameLogin : public vandoContext {
public:
	STEPS(GameLogin, s1, event, final)

	struct Outcome {
		bool isSuccess = false;
		int result = 0;          // of LoginResult
		std::optional<int> code; // the server's, when it refused
		Value userList;          // with it, if the server sent one
	};
	Flow<Outcome> tabGameLogin(Context &c, std::string host, int port);
	TabOf<RequestResult> tabGameLoginAuth();

	void setLoginInfo(const Value &info) { loginInfo = info; }
	const Value &getLoginInfo() const { return loginInfo; }
	void setLoginInfoLang(const Value &lang);

	// Since when the player has been without a server.
	void onDisconnect();
	void clearDisconnectFlagTime() { disconnectTime_ = {}; }
	int64_t getDisconnectInterval() const; // seconds; 0 while connected, never below

	Ref<GameServer> gameServer;
	Value loginInfo; // what "loginauth" sends

	// What stands around it.
	std::function<int64_t()> wallClock;                  // seconds; it goes on while the program sleeps
	std::function<bool()> hasNetwork;                    // of the device
	std::function<void(std::string_view name)> logEvent; // to the analytics, by the event's name
	std::function<void()> onConnected;                   // forgets how long the program was in the background

private:
	void s1();
	void final();
	void report(const char *what) const;
	void reportFailure(const char *withoutNetwork, const char *otherwise) const;
	Flow<RequestResult> tabGameLoginData(Context &c);

	std::optional<int64_t> disconnectTime_;
};

// Where the login stands, for whoever waits for it: the controllers and the login screen.
void tellLoginFlow(Context &c, const char *flowName, const Value &cfg = {});

} // namespace game
