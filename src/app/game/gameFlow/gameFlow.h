#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/common/tabMachine/vandoTabMachine.h"
#include "app/game/gameFlow/GameLogin.h"
#include "engine/node/View.h"

namespace game {

class gameFlow;
class QXLoginView;

// Where the game server is. Set from the settings or the command line.
struct ServerConfig {
	std::string ip = "127.0.0.1";
	int port = 0;
};
extern ServerConfig *gSvrConfig;

// The root of all that the client does: makes the long-lived services as its children, takes the player
// from the first scene through the login into the game, and back again.
class gameFlowContext : public vandoContext {
public:
	STEPS(gameFlowContext, s1, s2, event)

	// A sequence of the user interface, found under its name on the UI context.
	void callTabOnUIContext(const Tab &tab, std::string_view name = "uicontext_animation", bool needStop = false);

	bool bEnterGame = false; // the player is in the game
	Ref<GameLogin> gameLogin;

private:
	void s1();
	void s2();
	bool event(const Value &message);
	void enterGame();
	engine::ViewRef<QXLoginView> loginView() const;

	Flow<> tabStartGame(Context &c);
	Flow<> tabLogin(Context &c);
	Flow<GameLogin::Outcome> tabDevLogin(Context &c);
	Flow<GameLogin::Outcome> tabGameLogin(Context &c, std::string host, int port);
};

// Owns the machine on which everything of the game runs. The main scene makes and starts it.
class gameFlow {
public:
	gameFlow();
	~gameFlow();
	void start(bool startsGame = true); // false: the services alone
	void reset();                       // everything anew
	Ref<vandoContext> getObject(std::string_view path = {}) const { return machine_.getObject(path); }
	bool startsGame() const { return startsGame_; }

private:
	vandoTabMachine machine_;
	bool startsGame_ = true;
};

extern gameFlow *g_gameFlow;
extern gameFlowContext *gGameFlowContext;

} // namespace game
