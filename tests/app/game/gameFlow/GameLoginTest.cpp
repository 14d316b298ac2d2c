/*
 * Drives whole logins against a real server on the test's clock and compares the steps told and
 * the outcome as one line of text. The fixture starts GameLogin on a small machine and shares its
 * request layer. attempt() then runs one login and returns what was written, while faults queued
 * on the server beforehand decide how it ends. The cases share one login, so the time and the
 * disconnect interval carry over from one to the next.
 */
#include "app/game/gameFlow/GameLogin.h"

#include "app/constdef/LoginDef.h"
#include "app/game/gameFlow/LinkFixture.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"
#include "engine/media/DeviceFacts.h"
#include "support/until.h"

using namespace game;
using LoginDef::LoginResult;

namespace {

struct GameLoginTest : LinkTest {
	GameLoginTest()
	{
		machine.installTab(Tab{{"s1",
								[this](Context &c) {
									c.call<GameLogin>("gameLogin");
									login = c.getSub<GameLogin>("gameLogin");
								}},
							   {"event", [this](const Value &message) {
									if (message["name"] == "LOGIN_FLOW")
										write(message["flowName"].toText());
									// This step is told while the player's data is still on its
									// way, so an ordinary request must be refused here.
									if (message["flowName"] == "SyncUserData") {
										EXPECT_FALSE(login->gameServer->request("heartbeat")) << "not yet";
									}
									return true;
								}}});
		machine.start();
		layer = login->gameServer;
		login->wallClock = [this] { return static_cast<int64_t>(now); };
		login->setLoginInfo(Value::table({{"account", "mira"}, {"sdkToken", "secret"}}));
	}
	// One attempt: the steps it told of, and how it came out.
	std::string attempt(int port, double seconds = 0.5)
	{
		machine.root()->call("login", flow([this, port](Context &c) -> Flow<> {
								 GameLogin::Outcome outcome = co_await c.call(
									 "s", flow(login.get(), &GameLogin::tabGameLogin, std::string("127.0.0.1"), port));
								 write(std::string(outcome.isSuccess ? "in " : "out ") + std::to_string(outcome.result) + " " +
									   std::to_string(outcome.code.value_or(0)));
							 }));
		auto isAnswered = [this] { return lines.starts_with("ConnectServer | "); };
		// Steps of a microsecond let the connection be answered without using up the login's time,
		// and now stands still meanwhile. The separator in the awaited text shows that a second
		// entry has followed.
		EXPECT_TRUE(test::until(isAnswered, [this] { scheduler->step(0.000001), settle(); }));
		return passed(seconds);
	}
	engine::DeviceFacts desktop;
	SDKMgr sdk;
	Ref<GameLogin> login;
};

} // namespace

TEST_F(GameLoginTest, EachWayItCanEnd)
{
	auto out = [](int result, int code = 0) { return "out " + std::to_string(result) + " " + std::to_string(code); };
	login->onDisconnect();
	now += 100;
	login->onDisconnect();
	EXPECT_EQ(login->getDisconnectInterval(), 100) << "from the first on";

	int closed = engine::TcpListener().port();
	EXPECT_EQ(attempt(closed), "ConnectServer | ConnectServerFail | " + out(LoginResult::CONNECT_FAILED));
	// A failed connection leaves the interval running. The half second of the attempt is lost when
	// wallClock cuts to whole seconds.
	EXPECT_EQ(login->getDisconnectInterval(), 100);

	server->add({.request = "loginauth", .error = "LOGIN_USER_SEALED"});
	EXPECT_EQ(attempt(server->port()),
			  "ConnectServer | Auth | AuthFail | " + out(LoginResult::AUTH_FAILED, server::errorCode("LOGIN_USER_SEALED")));
	EXPECT_EQ(login->getDisconnectInterval(), 0);

	// The wait for the login's answer depends on the channel: with 30 seconds, 29 pass in silence
	// and 31 are too many.
	for (auto [channel, longest] : {std::pair("en", 30), {"ar", 60}}) {
		engine::DeviceFacts phone;
		phone.platform = "android";
		phone.native = [channel](auto &...) { return engine::DeviceFacts::Native{true, channel}; };
		SDKMgr edition;
		server->add({.request = "loginauth", .isLost = true});
		EXPECT_EQ(attempt(server->port(), longest - 1), "ConnectServer | Auth") << channel;
		EXPECT_EQ(passed(2), "AuthFail | " + out(LoginResult::AUTH_FAILED, MsgCenter::linkLost)) << channel;
	}

	server->add({.request = "loadData", .isLost = true});
	EXPECT_EQ(attempt(server->port(), 61),
			  "ConnectServer | Auth | SyncUserData | SyncUserDataFail | " + out(LoginResult::LOGIN_DATA_TIMEOUT));
	EXPECT_FALSE(layer->isServerLogined);

	server->add({.request = "loadData", .isLost = true});
	attempt(server->port());
	server->dropAfter(0);
	settled();
	// Called by hand, this fails the open loadData at once, so the result is LOGIN_DATA_FAILED and
	// not the timeout above.
	layer->msgCenter.handlerOnSocketClose();
	EXPECT_EQ(taken(), "SyncUserDataFail | " + out(LoginResult::LOGIN_DATA_FAILED));

	EXPECT_EQ(attempt(server->port()), "ConnectServer | Auth | SyncUserData | SyncUserDataOver | in 7 0");
	EXPECT_TRUE(layer->request("heartbeat"));
	EXPECT_EQ(log.find("secret"), std::string::npos) << "a log holds no token";
}
