/*
 * Plays the whole client against a server that cuts, refuses, loses or kicks, and checks that the
 * player gets to the city or is shown a way on. The tests press the buttons a player would see and
 * read the screen, the controllers and the saved settings. Logging in anew goes through "reLogin"
 * on gGameFlowContext, which leads back to the login screen, and logIn() goes on from there. State
 * that must not outlive a login, such as controllers and the city's position, is compared before
 * and after.
 */
#include "app/MyApp/MyApp.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/LoginDef.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/AcademyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerResourceCtr.h"
#include "app/game/gameFlow/ctrl/freeCtrls.h"
#include "app/game/gameFlow/gameFlow.h"
#include "app/game/gameFlow/mgr/LoadingMgr.h"
#include "engine/files/localSettingRead.h"
#include "support/Game.h"

// The road from the program's start to the city, and back to it after whatever breaks.
namespace {

using namespace game;

struct RoadTest : test::Game {
	bool isInCity()
	{
		return gGameServer->isServerLogined && !gIsReconnecting && isShown("MainCityView") && !isShown("CommonSysMsgBox");
	}
	// What a player would press to get on; none under the veil.
	const char *wayOn()
	{
		if (gLoadingMgr->isShow())
			return nullptr;
		// The box lies over the screens, so its buttons come first, and among them btnCancel
		// before btnDefine.
		for (const char *button : {"CommonSysMsgBox/btnCancel", "CommonSysMsgBox/btnDefine", "btnAgain", "btnStart"})
			if (isShown(button))
				return button;
		return nullptr;
	}
	void logInAs(const char *account) // or before the first frame
	{
		server().player(account);
		engine::localSettings().setItem("System:LoginView:UserName-string", account);
		// Once the game has been entered, the new name counts from the next login on, so the way
		// leads back through the login screen.
		if (gGameFlowContext->bEnterGame)
			gGameFlowContext->call("reLogin", gGameFlowContext->tabReLogin());
		logIn();
	}
	int logoutReason() { return engine::localSettings().getItem("latest_logout_reason-integer").toInt(); }
};

} // namespace

TEST_F(RoadTest, ACutAfterAnyPackageLeadsToTheCityOrToAWayOn)
{
	int boxes = 0;
	for (int package = 1; package <= 50; package++) {
		SCOPED_TRACE("cut after package " + std::to_string(package));
		ASSERT_TRUE(waitFor("btnStart"));
		// The count runs on through all rounds, so the package that brings the cut is reckoned
		// from here: with 200 behind us and package 3, it is 203.
		int last = server().packages() + package;
		server().dropAfter(package);
		tap("btnStart");
		// The later packages come while the player just sits in the city, so time runs in frames
		// of a whole second until the cut is reached.
		for (int seconds = 0; seconds < 600 && server().packages() < last; seconds++) {
			client->settle();
			client->frame(1);
		}
		wait(0.5);
		int seconds = 0;
		for (; seconds < 90 && !isInCity(); seconds++) {
			if (const char *button = wayOn()) {
				tap(button);
				boxes++;
			}
			wait(1);
		}
		EXPECT_TRUE(isInCity());
		EXPECT_FALSE(gLoadingMgr->isShow());
		EXPECT_EQ(text("resCRYSTAL"), "5,000");
		gGameFlowContext->call("reLogin", gGameFlowContext->tabReLogin());
	}
	// Shows that the cuts did raise questions; without any box the test would say little about
	// wayOn().
	EXPECT_GT(boxes, 10);
}

TEST_F(RoadTest, ARefusedRequestSaysWhyAndChangesNothing)
{
	logIn();
	server().add({.request = "academyBuyPos", .error = "NOT_ENOUGH"});
	// Nobody passes a callback here, and the player is still told why.
	gGameServer->request("academyBuyPos");
	wait(0.3);
	EXPECT_EQ(text("PromptStationTip"), "You don't have enough for that.");
	EXPECT_EQ(text("resCRYSTAL"), "5,000");
}

TEST_F(RoadTest, AnotherPlayerFindsNothingOfTheOneBefore)
{
	logInAs("mira");
	server().player("mira")->give({{99, 1002, 7}});
	wait(0.5);
	// The throne's place on the screen tells how far the city has been scrolled.
	auto place = [this] { return actor().find("btnThrone")->toWorld({0, 0}).x; }; // in the city
	double first = place();
	actor().drag({500, 700}, {100, 700});
	wait(1);
	EXPECT_LT(place(), first - 100);
	std::string mira = ctrl<PlayerBaseCtr>().getPlayerID();
	// Holds the data back, so that the time between login and data can be looked at: nothing of
	// mira may be left in it.
	server().add({.request = "loadData", .isLost = true});
	server().player("tom");
	engine::localSettings().setItem("System:LoginView:UserName-string", "tom");
	gGameFlowContext->call("reLogin", gGameFlowContext->tabReLogin());
	ASSERT_TRUE(waitFor("btnStart"));
	tap("btnStart");
	wait(1);
	EXPECT_TRUE(gGameServer->isServerLogined) << "and the data is still to come";
	EXPECT_EQ(ctrl<PlayerBaseCtr>().getPlayerID(), "");
	EXPECT_EQ(ctrl<PlayerResourceCtr>().getDiamond(), 0);
	EXPECT_EQ(gUIMgr->getStack().size(), 1u);
	// Long enough for the wait for the data to run out; the button then tries again, this time
	// with an answer.
	wait(60);
	tap("CommonSysMsgBox/btnDefine"); // it came too late
	ASSERT_TRUE(waitFor("MainCityView"));
	EXPECT_NE(ctrl<PlayerBaseCtr>().getPlayerID(), mira);
	EXPECT_NE(ctrl<PlayerBaseCtr>().getPlayerID(), "");
	EXPECT_NEAR(place(), first, 1);
}

TEST_F(RoadTest, FreedControllersAreEmptyUntilTheNextLogin)
{
	logIn();
	// The reference is kept on purpose: freeing empties the controller but leaves the object in
	// place, and the next login fills the same one.
	auto &kept = ctrl<PlayerResourceCtr>();
	EXPECT_NE(kept.getDiamond(), 0);
	gGameCtrl->call("free", tabFreeCtrls());
	EXPECT_EQ(kept.getDiamond(), 0);
	EXPECT_FALSE(hasCtrl<PlayerResourceCtr>());
	// While the controllers are freed, asking one for a request throws and nothing is sent.
	EXPECT_THROW(ctrl<AcademyCtrl>().reqAcademyBuyPos(), std::logic_error);

	gGameCtrl->call("before", gGameCtrl->tabCtrlBefore());
	gGameFlowContext->call("reLogin", gGameFlowContext->tabReLogin());
	logIn();
	EXPECT_TRUE(hasCtrl<PlayerResourceCtr>());
	EXPECT_NE(kept.getDiamond(), 0);
}

TEST_F(RoadTest, WhoIsShownOutComesBackOrLeaves)
{
	logIn();
	// The first kind of kick leaves a way back through btnCancel, the second offers nothing but to
	// leave the program.
	server().kick(1);
	wait(1);
	EXPECT_EQ(text("CommonSysMsgBox/labDescribe"), "Somebody has logged in with your account on another device.");
	tap("CommonSysMsgBox/btnCancel");
	wait(2);
	EXPECT_TRUE(isInCity());
	server().kick(2);
	wait(1);
	EXPECT_FALSE(isShown("CommonSysMsgBox/btnCancel"));
	tap("CommonSysMsgBox/btnDefine");
	wait(0.1);
	EXPECT_TRUE(gApp->hasExited());
}

TEST_F(RoadTest, LongAbsenceLeadsToTheLoginScreen)
{
	using LoginDef::LogoutReason;
	// The link is cut while the client is still in the background, so each return also has to
	// connect again.
	auto sleep = [this](double seconds) {
		gApp->setGround(MyApp::Ground::background);
		client->sleep(seconds);
		server().dropAfter(0);
		gApp->setGround(MyApp::Ground::foreground);
		wait(3);
	};
	logIn();
	// Half an hour is 1800 seconds and still leads back to the city; two seconds more lead to the
	// login screen.
	sleep(1800);
	EXPECT_TRUE(isInCity());
	sleep(1802);
	EXPECT_TRUE(isShown("btnStart"));
	EXPECT_EQ(logoutReason(), LogoutReason::BackgroundTimeOut);

	logIn();
	gGameGuide->startPlot(1001); // he is called away while somebody speaks
	// At most 17 minutes without a touch, in frames of one second, until the box comes up. The
	// link is closed by then.
	for (int minute = 0; minute < 17 && !isShown("CommonSysMsgBox"); minute++)
		for (int i = 0; i < 60; i++) {
			client->settle();
			client->frame(1);
		}
	EXPECT_FALSE(gGameServer->isServerConnected);
	tap("CommonSysMsgBox/btnDefine");
	EXPECT_TRUE(waitFor("btnStart"));
	EXPECT_EQ(logoutReason(), LogoutReason::InputTimeOut);

	wait(1); // the box fades
	logIn();
	// The refusal meets the login that follows the cut and brings up the question. After the long
	// sleep the same button leads to the login screen and no longer tries again.
	server().add({.request = "loginauth", .error = "12"});
	server().dropAfter(0);
	wait(3);
	sleep(1802); // with the question whether to try again
	tap("CommonSysMsgBox/btnDefine");
	EXPECT_TRUE(waitFor("btnStart"));
	EXPECT_EQ(logoutReason(), LogoutReason::BackgroundTimeOut);
}

TEST_F(RoadTest, NoLogTellsWhoPlays)
{
	logInAs("Mirabell of Nowhere");
	server().dropAfter(0);
	wait(3);
	server().add({.request = "loginauth", .error = "12"});
	gGameFlowContext->call("reLogin", gGameFlowContext->tabReLogin());
	ASSERT_TRUE(waitFor("btnStart"));
	tap("btnStart");
	wait(1);
	// With an empty log the loop below would pass without having looked at anything.
	ASSERT_GT(lines().size(), 10u);
	for (auto &line : lines())
		for (const std::string &secret : {std::string("Mirabell"), gSvrConfig->developToken})
			EXPECT_EQ(line.find(secret), line.npos) << line;
}

TEST_F(RoadTest, ANewLoginEndsTheOneThatRuns)
{
	ASSERT_TRUE(waitFor("btnStart"));
	// Each of these starts before the former can have settled, and none may go on beside the next.
	for (int i = 0; i < 3; i++) {
		gGameFlowContext->call("reLogin", gGameFlowContext->tabReLogin());
		wait(0.5);
	}
	int before = server().packages();
	logIn();
	int once = server().packages() - before;
	gGameFlowContext->doReConnect();
	wait(2);
	EXPECT_TRUE(isInCity());
	// One login and one reconnection may cost about two logins' packages: if one takes 20, fewer
	// than 45 in all. A login left running would go beyond that.
	EXPECT_LT(server().packages() - before, 2 * once + 5);
	EXPECT_FALSE(gGameFlowContext->isOnWayToLogin());
}

TEST_F(RoadTest, PlayersLogInWithTheirAccountAndTryAgainWithoutOne)
{
	auto set = [](const char *key, const Value &value) { engine::localSettings().setItem(key, value); };
	set("System:GameReleaseMode-bool", true);
	set("System:LoginView:UserName-string", {});
	// In release mode without an account there is nobody to log in, so the player is offered
	// another try.
	ASSERT_TRUE(waitFor("btnAgain", 20));
	set("System:LoginView:UserName-string", "mira");
	tap("btnAgain");
	ASSERT_TRUE(waitFor("MainCityView"));
	EXPECT_EQ(ctrl<PlayerBaseCtr>().getPlayerID(), std::to_string(server().player("mira")->uid()));
	server().dropAfter(0);
	wait(3);
	EXPECT_TRUE(isInCity()) << "without a question";
}
