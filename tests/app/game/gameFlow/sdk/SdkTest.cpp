/*
 * Checks the game's side of the SDK: logins and their repeats, facts asked of the platform, pages,
 * help numbers and error reports. Handlers added to gPexToSDK play the SDK, while engine::device()
 * stands for the phone with its native calls. What the start depends on, such as settings and
 * handlers, is put in place first, and then restart() brings up a client that meets it. Events
 * sent through gPexToSDK stand for what the SDK tells unasked.
 */
#include "app/MyApp/MyApp.h"
#include "app/common/gameMessageManager.h"
#include "app/common/helpers/settings.h"
#include "app/constdef/LoginDef.h"
#include "app/game/gameFlow/SvrConfig.h"
#include "app/game/gameFlow/gameFlow.h"
#include "app/game/gameFlow/sdk/FirebaseCrashlytics.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "app/game/gameFlow/sdk/MethodName.h"
#include "app/game/gameFlow/sdk/SDKDef.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"
#include "app/game/gameFlow/sdk/ZVKPexToSDK.h"
#include "engine/files/FileUtils.h"
#include "engine/files/localSettingRead.h"
#include "engine/media/DeviceFacts.h"
#include "support/Game.h"

using namespace game;
using ZVKPexSDKEnum::ZVKAccountAction;

namespace {

struct SdkTest : test::Game {
	SdkTest() { waitFor("btnStart"); }

	// An account of the SDK whose logins end one after another as listed; the last end stays.
	void answerLogins(std::deque<int> actions)
	{
		// The handler keeps its own copy of the list and uses it up call by call. With {LoginFail,
		// Login} the first call fails, the second succeeds, and so do those after it, because the
		// last entry is never removed.
		gPexToSDK->add(MethodName_Account_login, [actions](auto session, auto &) mutable {
			Value data = Value::table({{"deviceId", "device-5519"}, {"authId", "secret-token"}, {"userId", "account-77"}});
			// The answer is sent before the handler returns, so the caller must cope with an end
			// that comes ahead of the response to its call.
			gPexToSDK->answer(session, Value::table({{"action", actions.front()}, {"data", data}}));
			if (actions.size() > 1)
				actions.pop_front();
			return ZVKPexToSDK::Response();
		});
	}
	// Runs the SDK's login in a flow of its own for the given time. The result is empty if the
	// login hasn't ended by then, which is something else than false, a login that has failed.
	std::optional<bool> logInWithSdk(double seconds)
	{
		std::optional<bool> result;
		gGameSDK->call("test",
					   flow([&result](Context &c) -> Flow<> { result = co_await c.call("login", gGameSDK->tabLogin()); }));
		wait(seconds);
		// The flow writes into a local variable by reference, so it has to be stopped before this
		// method returns.
		gGameSDK->stop("test");
		return result;
	}
	void restart()
	{
		client->restart();
		wait(0.1);
	}
	size_t tries() { return gPexToSDK->argsOf(MethodName_Account_login).size(); }
};

} // namespace

TEST_F(SdkTest, OneThatRefusesEverythingKeepsNobodyFromPlaying)
{
	gPexToSDK->refusesAll = true;
	// The client starts anew so that it meets the refusals from its very beginning and not just at
	// the login.
	restart();
	logIn();
	EXPECT_EQ(gSDKMgr->getDeviceLanguage(), "en");
	EXPECT_EQ(gSDKMgr->getSafeAreaTop(), 0);
	EXPECT_EQ(gGameSDK->getAvailableMemory(), 4096);
	EXPECT_EQ(gGameSDK->getTotalMemory(), 8192);
	EXPECT_EQ(gGameSDK->getUsedMemory() + gGameSDK->getAvailableDiskSpace(), 0);
	EXPECT_EQ(gGameSDK->getSdkVersion(), "");
	EXPECT_FALSE(gGameSDK->getUserInfo());
	EXPECT_EQ(logInWithSdk(0.5), false); // asked once: a refusal is final
	// No session may stay open for an answer that a refusing SDK will never send.
	EXPECT_EQ(gPexToSDK->waiting(), 0u);
}

TEST_F(SdkTest, ALoginIsTriedThreeTimesAndItsSecretsStayOutOfTheLog)
{
	answerLogins({ZVKAccountAction::LoginFail});
	// The tries are about a second apart: at 1.9 seconds the second has failed and the third is
	// still to come, so there is no result yet.
	EXPECT_EQ(logInWithSdk(1.9), std::nullopt);
	EXPECT_EQ(tries(), 2u);
	EXPECT_EQ(logInWithSdk(2.5), false);
	// The two tries of the stopped login and three of this one make five. The count starts afresh
	// with a new login.
	EXPECT_EQ(tries(), 5u);

	answerLogins({ZVKAccountAction::LoginFail, ZVKAccountAction::Login});
	// The second try, after about one second, succeeds, so 1.5 seconds are enough.
	EXPECT_EQ(logInWithSdk(1.5), true);
	EXPECT_EQ(gGameSDK->authId, "secret-token");
	for (auto &line : lines())
		for (const char *secret : {"secret-token", "device-5519", "account-77"})
			EXPECT_EQ(line.find(secret), line.npos) << line;
}

TEST_F(SdkTest, PlayersOfTheReleaseLogInWithTheirAccountAndAgainWhenItChanges)
{
	engine::localSettings().setItem("System:GameReleaseMode-bool", true);
	engine::localSettings().setItem("System:LoginView:UserName-string", "mira");
	restart();
	ASSERT_TRUE(waitFor("MainCityView", 30));
	EXPECT_EQ(gGameSDK->accountInfo["userId"], "mira");
	// With byKQID the key is stored under the account, here as "KQID" + "mira" + "_" before the
	// name, so accounts on one device don't share the value.
	ZadaDConfigSet("Game:Test:tab-integer", 1, {.byKQID = true});
	EXPECT_EQ(engine::localSettings().getItem("KQIDmira_Game:Test:tab-integer"), 1);
	for (auto &line : lines())
		EXPECT_TRUE(line.find(gSvrConfig->developToken) == line.npos && line.find("mira") == line.npos) << line;

	bool isTold = false;
	// The message has to carry on the event's data, so the flag is set by comparing it and not by
	// the mere arrival.
	listen(*gGameSDK, "MESSAGE_SDK_ACCOUNTACTION_RELOAD", [&](const Value &message) { isTold = message["data"] == "new"; });
	gPexToSDK->event(MethodName_Account_setAccountCallBack,
					 Value::table({{"action", ZVKAccountAction::Reload}, {"data", "new"}}));
	EXPECT_TRUE(waitFor("QXLoginView"));
	EXPECT_TRUE(isTold);
	EXPECT_EQ(engine::localSettings().getItem("latest_logout_reason-integer"), LoginDef::LogoutReason::SDKReload);
}

TEST_F(SdkTest, DevelopersWithoutANamePlayWithTheirPhonesAccount)
{
	answerLogins({ZVKAccountAction::Login});
	engine::localSettings().setItem("System:LoginView:UserName-string", "");
	restart();
	ASSERT_TRUE(waitFor("btnStart"));
	// The client has started as a desktop one, and the platform changes just before the tap, so
	// that the login itself is made as on a phone.
	engine::device().platform = "ios";
	tap("btnStart");
	wait(1);
	EXPECT_EQ(tries(), 1u);
	// The authId of the SDK's answer is what the game's login passes on as sdkToken.
	EXPECT_EQ(gGameFlowContext->gameLogin->getLoginInfo()["sdkToken"], "secret-token");
	engine::device().platform = "desktop";
}

TEST_F(SdkTest, PhonesTellOfTheirSupportPagesAndTheNetwork)
{
	for (const char *method : {MethodName_Support_setGameSupportCallback, MethodName_Support_setReachabilityStatusChangeBlock,
							   MethodName_FAQ_setUnreadMessageBlock, MethodName_Update_init})
		gPexToSDK->add(method, [](auto, auto &) { return ZVKPexToSDK::Response(); });
	engine::localSettings().setItem("System:GameReleaseMode-bool", true);
	engine::localSettings().setItem("System:LoginView:UserName-string", "mira");
	restart();
	ASSERT_TRUE(waitFor("MainCityView", 30));
	auto event = [](const char *method, Value args) { gPexToSDK->event(method, args); };
	event(MethodName_Support_setReachabilityStatusChangeBlock, Value::table({{"networkStatus", 1}}));
	event(MethodName_FAQ_setUnreadMessageBlock, Value::table({{"unreadCount", 3}}));
	// A failed query brings no count, and the 3 from before must stay.
	event(MethodName_FAQ_setUnreadMessageBlock, Value::table({{"isSuccess", false}}));
	using Action = ZVKPexSDKEnum::ZVKGameSupportAction;
	// The pages are asked for while the game is taken to be covered, so the screens wait in
	// pushEventCache in the order of the events. The loop below expects the first after one return
	// to the foreground and the second after the next.
	for (int page : {int(Action::OpenGameMall), int(Action::OpenGameMailList)})
		event(MethodName_Support_setGameSupportCallback, Value::table({{"action", page}}));
	wait(0.2);
	EXPECT_EQ(gGameSDK->networkStatus, ZVKPexSDKEnum::AFNetworkReachabilityStatus::ReachableViaWWAN);
	EXPECT_EQ(gGameSDK->faqUnReadMessageNum, 3);
	EXPECT_EQ(gGameSDK->pushEventCache, (std::deque<std::string>{"TradeMainView", "MailListView"}));
	for (const char *screen : {"TradeMainView", "MailListView"}) {
		gApp->setGround(MyApp::Ground::background); // the page was the SDK's; now the game is seen again
		gApp->setGround(MyApp::Ground::foreground);
		EXPECT_TRUE(waitFor(screen)) << screen;
	}

	engine::device().platform = "android"; // whose store keeps further files
	restart();
	event(MethodName_Update_init, Value::table({{"action", ZVKPexSDKEnum::UpdateCallBackAction::initResult}}));
	wait(0.1);
	EXPECT_TRUE(gGameSDK->bIsUpateInited);
}

TEST_F(SdkTest, PagesOfTheMakerAreSettings)
{
	gSvrConfig->storePage = "https://store.example/game";
	EXPECT_EQ(gSDKMgr->getShareURL(), "https://store.example/game");
	EXPECT_EQ(gSDKMgr->getWebMaintainURL(7, "en"), "");
	gSvrConfig->eventNoticePage = "https://news.example/?appid=3&kid=%s&lang=%s";
	// The two %s are filled in order, first with the kingdom's number and then with the language.
	EXPECT_EQ(gSDKMgr->getWebMaintainURL(7, "zh-CN"), "https://news.example/?appid=3&kid=7&lang=zh-CN");
}

TEST_F(SdkTest, FactsComeFromThePlatformAndAreAskedOnce)
{
	int asked = 0;
	std::map<std::string, Value> answers{
		{"getAppChannel", "forkeltest"}, {"getChannel", "ko_android"}, {"isBeta", false}, {"getBuildVersion", 1042}};
	engine::device().native = [&](auto &, auto &method, auto &) {
		asked++;
		auto found = answers.find(method);
		return found == answers.end() ? engine::DeviceFacts::Native() : engine::DeviceFacts::Native{true, found->second};
	};
	EXPECT_EQ(gSDKMgr->getAppChannel(), "qx");
	EXPECT_EQ(asked, 0);
	engine::device().platform = "android";
	// A new manager is made after the change of platform, as one that has lived on the desktop may
	// hold facts from there.
	SDKMgr phone;
	for (int i = 0; i < 2; i++) {
		EXPECT_EQ(phone.getAppChannel(), "kel");
		EXPECT_EQ(phone.getChannel(), "ko_android");
		EXPECT_EQ(phone.getBuildVersion(), "1042");
		EXPECT_EQ(phone.getVersionShortName(), "en"); // the call failed
		EXPECT_FALSE(phone.isBeta());
	}
	// Five facts are read twice, which makes ten reads but five calls. The failed one counts too:
	// its fallback "en" is kept and the platform isn't asked again.
	EXPECT_EQ(asked, 5);

	using Mode = SDKMgr::clientMode;
	auto set = [](const char *key, bool on) { engine::localSettings().setItem(key, on); };
	// The settings are added one by one and never taken back, so each step shows which one wins:
	// develop over service, release over develop, and the flag over release. With none set it is
	// release.
	EXPECT_EQ(phone.getClientMode(), Mode::Release);
	set("System:GameDevelopService-bool", true);
	EXPECT_EQ(phone.getClientMode(), Mode::CustomService);
	set("System:GameDevelopMode-bool", true);
	EXPECT_EQ(phone.getClientMode(), Mode::Develop);
	set("System:GameReleaseMode-bool", true);
	EXPECT_EQ(phone.getClientMode(), Mode::Release);
	phone.CHEAT_LOGIN_FLAG = true;
	EXPECT_EQ(phone.getClientMode(), Mode::Develop);

	engine::files().write("updatePackage/res/version/en/android/version.manifest", R"({"version": "2.3.005"})");
	// Without this the file system could still go by what it knew before the manifest was written.
	engine::files().purgeCachedEntries();
	// The parts are compared as numbers from the left: 2.10.001 is above 2.3.005 because 10 is
	// more than 3, though as text it would come first, and 1.27.001 is below because 1 is less
	// than 2. A target without three parts, such as 2.4, gives false.
	for (auto [target, isLess] : std::map<std::string, bool>{
			 {"2.4.001", true}, {"2.3.006", true}, {"2.10.001", true}, {"1.27.001", false}, {"2.3.005", false}, {"2.4", false}})
		EXPECT_EQ(phone.isBaseVersionLessThan(target), isLess) << target;
	engine::device().platform = "desktop";
}

TEST_F(SdkTest, EachEditionHasItsOwnHelp)
{
	struct {
		const char *channel;
		int war, build;
	} editions[] = {{"en", 631, 387}, {"ko_ios", 638, 387}, {"ar", 2143, 144}};
	engine::device().platform = "ios";
	for (auto &edition : editions) {
		engine::device().native = [&](auto &, auto &, auto &) { return engine::DeviceFacts::Native{true, edition.channel}; };
		// A manager asks for a fact just once, so each edition needs a new one to see its own
		// channel.
		SDKMgr phone;
		EXPECT_EQ(gSDKDef::FAQSectionType("REMAIS_WAR"), edition.war);
		EXPECT_EQ(gSDKDef::FAQSectionType("ALLIANCE_BUILD"), edition.build);
		EXPECT_EQ(gSDKDef::FAQSectionType("REMAIS_WAR_KO"), 638);
	}
	EXPECT_EQ(gSDKDef::TDonEvent("check_innerVer_success"), "1010040");
	engine::device().platform = "desktop";
}

TEST_F(SdkTest, TheSameErrorIsReportedOnceInFifteenSeconds)
{
	double now = 1000;
	FirebaseCrashlytics crashes([&] { return now; });
	auto reports = [] { return gPexToSDK->argsOf(MethodName_CrashFirebase_reportPexError).size(); };
	size_t before = reports();
	// The quiet time runs from the last report and not from the last occurrence. 1000 is reported,
	// 1010 is held back, and 1016 is reported again, being 16 seconds after 1000 though just 6
	// after 1010.
	for (double second : {1000, 1010, 1016}) {
		now = second;
		crashes.allSet("no such row", "scripts/game/Shop.src:120: in function 'buy'");
	}
	EXPECT_EQ(reports(), before + 2);
	crashes.allSet("no such row", "scripts/game/Shop.src:121: in function 'buy'"); // another place
	// The place belongs to what makes an error the same, so another line of the script is reported
	// at once, still at 1016.
	EXPECT_EQ(reports(), before + 3);

	// The heading and the blank line give no frame. Paths are cut down to the file's name, a frame
	// without a line number gets -1, a tail call gets "?" as its file, and a native frame loses
	// its offset and address.
	auto frames = FirebaseCrashlytics::formatStackInfo("stack traceback:\n"
													   "  scripts/game/Shop.src:120: in function 'buy'\n"
													   "  [C]: in function 'error'\n\n"
													   "  scripts/main.src:7: in main chunk\n"
													   "  (...tail calls...)\n"
													   "./kingdom(game::Shop::buy(int)+0x1a2) [0x55d0c2]");
	std::string text;
	for (auto &frame : frames)
		text += frame["file"].toText() + "|" + frame["func"].toText() + "|" + frame["line"].toText() + " ";
	EXPECT_EQ(text, "Shop.src|buy|120 [C]|error|-1 main.src|main chunk|7 ?|(tail call)|-1 kingdom|game::Shop::buy(int)|-1 ");
}
