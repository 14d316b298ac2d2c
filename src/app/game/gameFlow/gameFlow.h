#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/common/tabMachine/vandoTabMachine.h"
#include "app/game/gameFlow/GameLogin.h"
#include "app/game/gameFlow/SvrConfig.h"
#include "app/game/gameFlow/SystemBoxes.h"
#include "app/game/gameFlow/UpdateGate.h"

namespace game {

class gameFlow;
class QXLoginView;

// What an earlier attempt has left: with a loginInfo nobody is asked again.
struct LoginParam {
	Value loginInfo = {}, serverId = {}, uid = {};
};

// The root of all that the client does: makes the long-lived services as its children, takes the player from the
// first screen through the login into the game, and back again after whatever goes wrong.
//
// gameFlow.cpp has the services and what the tree below tells; startUp.cpp the way to the login; login.cpp the
// login itself with its failures; reconnect.cpp the ways back.
class gameFlowContext : public vandoContext {
public:
	STEPS(gameFlowContext, s1, s2, event, final)

	TabOf<void> tabLogin(LoginParam param = {});
	TabOf<void> tabReLogin(LoginParam param = {}); // frees the game and goes back to the login screen
	// In place, with all screens as they are, or back to the login screen. Nothing happens while one runs already,
	// unless that flag is ignored.
	void doReConnect(bool backToLogin = false, bool ignoreFlag = false);
	bool checkBackToLogin() const; // the player was away for too long
	bool isOnWayToLogin() const { return waysToLogin_ > 0; }
	bool isUpdating() const { return gate_.onUpdating; }

	// A sequence of the user interface, found under its name on the UI context.
	void callTabOnUIContext(const Tab &tab, std::string_view name = "uicontext_animation", bool needStop = false);
	TabOf<SystemBoxes::Answer> tabShowSystemCheckBox(SystemBox box) { return boxes_.tabShow(std::move(box)); }
	void clearMsgBoxStackData() { boxes_.clear(); }
	void stopGamePlay() { stop("gamePlay"); }
	void onError(); // somewhere in the game
	void resetLoadingMgr();

	bool bEnterGame = false;                          // the player is in the game
	bool bPreloadOver = false;                        // the first half of the start is over
	bool bIsShowAnnouncementView = false;             // an announcement has been shown, and nobody has acted on it yet
	enum class Refusal { none, ofKingdom, ofClient }; // ofClient: its files or its settings may be the reason
	Refusal lastRefusal = Refusal::none;              // of a login
	Ref<GameLogin> gameLogin;

private:
	void s1();
	void s2();
	bool event(const Value &message);
	void final();
	void makeManagers();
	ViewRef<QXLoginView> loginView() const;

	// --- startUp.cpp
	Flow<> tabStartGame(Context &c);
	Flow<> tabInitForGame(Context &c);
	Flow<> tabPreInitForGame(Context &c);
	Flow<> tabCheckPackageDeprecated(Context &c);
	Flow<> tabGateAndLogin(Context &c, LoginParam param);
	Flow<> tabAnnouncementView(Context &c);

	// --- login.cpp
	Flow<> login(Context &c, LoginParam param);
	TabOf<GameLogin::Outcome> loginVariant(const LoginParam &param);
	Flow<GameLogin::Outcome> tabReleaseLogin(Context &c, LoginParam param);
	Flow<GameLogin::Outcome> tabDevLogin(Context &c, LoginParam param);
	Flow<GameLogin::Outcome> tabCustomServiceLogin(Context &c, LoginParam param);
	Flow<GameLogin::Outcome> tabGameLogin(Context &c, Value loginInfo);
	Flow<Value> tabGetDevLoginInfo(Context &c);
	Flow<Value> askWhetherItIsHe(Context &c, bool isTaken);
	Flow<> tellIfStuck(Context &c);
	void enterGame();

	// --- reconnect.cpp
	void onDisconnect(const Value &message);
	Flow<> tabKickedOut(Context &c, std::string reason);
	Flow<> tabInputTimeOut(Context &c);
	void takeWay(Context &c); // to the login; the one that ran ends
	Flow<> tabReConnect(Context &c, bool backToLogin);
	Flow<> reLogin(Context &c, LoginParam param);
	Flow<> tabFreeGame(Context &c);
	Flow<> tabFreeGameData(Context &c, bool backToLogin);

	SystemBoxes boxes_;
	UpdateGate gate_{boxes_};
	int waysToLogin_ = 0;   // that run
	Ref<vandoContext> way_; // the latest
};

// Owns the machine on which everything of the game runs. The main scene makes and starts it.
class gameFlow {
public:
	explicit gameFlow(std::function<double()> clock); // seconds since 1970; it goes on while the program sleeps
	~gameFlow();
	void start(bool startsGame = true); // false: the services alone
	void reset();                       // everything anew
	Ref<vandoContext> getObject(std::string_view path = {}) const { return machine_.getObject(path); }
	void debugDisconnect(); // as if the link had broken
	void refreshTimer() {}  // nothing happens: its clock goes on by itself
	bool startsGame() const { return startsGame_; }
	int64_t now() const { return static_cast<int64_t>(clock_()); }

	bool isOnDisconnect = false; // from the first loss of the link until the game is entered again
	bool isOnLogin = false;

private:
	std::function<double()> clock_;
	vandoTabMachine machine_;
	bool startsGame_ = true;
};

extern gameFlow *g_gameFlow;
extern gameFlowContext *gGameFlowContext;
extern bool gIsReconnecting; // in place, with the screens as they are

} // namespace game
