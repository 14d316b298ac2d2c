/*
 * Tests the request layer by itself: when it sends, whom it answers, and what becomes of open
 * requests when the link breaks. There is no GameLogin here, so logIn() and connect() play its
 * part and tell the layer of each success. Callbacks and events write into one shared text, which
 * settled() and passed() hand over and the tests compare, order included.
 */
#include "app/game/gameFlow/LinkFixture.h"

#include "app/common/ConfigManager.h"
#include "app/common/localized/i18n.h"
#include "engine/files/localSettingRead.h"
#include "support/Complaints.h"

using namespace game;

namespace {

struct GameServerTest : LinkTest {
	GameServerTest()
	{
		machine.installTab(Tab{{"s1",
								[this](Context &c) {
									layer = Ref<GameServer>(
										static_cast<GameServer *>(c.call<GameServer>("gameServer").context.get()));
								}},
							   {"event", [this](const Value &message) {
									// An event without a disconnectType leaves a blank at its end,
									// hence the two spaces in "TCP_CLOSE  | ".
									return write(message["name"].toText() + " " + message["disconnectType"].toText()), true;
								}}});
		machine.start();
	}
	// The order matters: before onLoginSuccess() the layer refuses ordinary requests such as
	// heartbeat.
	void logIn()
	{
		connect();
		Value account = Value::table({{"account", "mira"}, {"run", layer->run}});
		layer->request(me, "loginauth", account, writesAnswer("loginauth"));
		EXPECT_EQ(settled(), "loginauth {} 0");
		layer->onLoginSuccess();
	}
	void connect()
	{
		// The result of the connecting flow lands in layer->v under "how". The quarter second
		// after it is two frames of 0.125.
		layer->call("connect", layer->gameSocket->tabConnect("127.0.0.1", server->port()), {"how"});
		passed(0.25);
		ASSERT_EQ(layer->v["how"].toText(), "TCP_CONNECTED");
		layer->onConnectSuccess();
	}

	struct Me : engine::Owner {
	} me;
};

} // namespace

// A request that goes out returns its session number, a refused one something false. Refusals use
// up no number, and reInit() doesn't start the count again: 1, 2, then 3 on the new connection.
TEST_F(GameServerTest, SendsOnlyWhatMayBeSentAndCountsOn)
{
	EXPECT_FALSE(layer->request("loginauth"));
	connect();
	EXPECT_FALSE(layer->request("heartbeat"));
	EXPECT_EQ(layer->request("loginauth"), 1);
	settled();
	layer->onLoginSuccess();
	EXPECT_EQ(layer->request("heartbeat"), 2);
	layer->reInit();
	EXPECT_FALSE(layer->request("heartbeat"));
	connect();
	EXPECT_EQ(layer->request("loginauth"), 3);
	layer->onLoginSuccess();
	test::expectComplaint("no request is called heartbeet");
	EXPECT_FALSE(layer->request("heartbeet")) << "no request is called so: nobody would answer";
	EXPECT_EQ(settled(), "") << "one's own disconnect is silent";
}

TEST_F(GameServerTest, AnswersAndPushesReachTheirOwnersWhileThoseLive)
{
	logIn();
	auto gone = std::make_unique<Me>();
	layer->register_(*gone, "serverTimeSync", writesAnswer("gone"));
	// The same owner registers twice for one push, and the later handler replaces this one, so
	// "old" is never written.
	layer->register_(me, "serverTimeSync", writesAnswer("old"));
	layer->register_(me, "serverTimeSync", [this](const Value &content, int) {
		write("time " + content["time"].toText());
		// The exception must end in reports and not keep the answer to loadData from its callback.
		throw std::runtime_error("a slip in one handler");
	});
	layer->request(*gone, "heartbeat", {}, writesAnswer("gone"));
	// With its owner gone, neither the registered handler nor the callback of the request already
	// sent may run.
	gone.reset();
	layer->requestAsync(me, "loadData", {}, "playerLoaddataEnd", writesAnswer("loaded"));
	EXPECT_EQ(settled(), "time 1800000000 | loaded {} 0");
	EXPECT_EQ(reports.size(), 1u);
	// requestAsync() has had its end with the first such push, so another one finds nobody
	// waiting.
	server->push("playerLoaddataEnd", {});
	EXPECT_EQ(settled(), "");
}

TEST_F(GameServerTest, RefusalsAreShownOnceAndWaitingToo)
{
	engine::localSettingRead settings;
	TextTable texts;
	gTexts = &texts;
	ConfigManager config;
	gConfig = &config;
	config.loadLocalization("en");
	layer->showMsgTip = [this](const std::string &text) { write(text); };
	layer->showRequestLoading = [this](int64_t session, auto &) { write("wait " + std::to_string(session)); };
	layer->closeRequestLoading = [this](int64_t session, auto &) { write("done " + std::to_string(session)); };
	connect();
	server->add({.request = "loginauth", .error = "LOGIN_USER_SEALED"});
	layer->request(me, "loginauth", Value(), writesAnswer("loginauth"));
	EXPECT_EQ(settled(), "wait 1 | done 1 | loginauth nothing 801") << "the login has a box for it";
	layer->request(me, "loginauth", Value::table({{"account", "mira"}}), nullptr, true);
	settled();
	layer->onLoginSuccess();
	auto refuse = [&](const char *error) {
		server->add({.request = "heartbeat", .error = error});
		// Sent with true as the last argument: the tip alone is expected, without the "wait" and
		// "done" of the first login.
		layer->request("heartbeat", {}, true);
		return settled();
	};
	EXPECT_EQ(refuse("NOT_ENOUGH"), "You don't have enough for that.");
	EXPECT_EQ(refuse("7"), "") << "no text is no tip";
	// With this switch on, the code is put behind the text: "(code:4)" follows the sentence, and
	// for 7, which has no text, it stands alone.
	settings.setItem("Game:Guide:SwitchErrorCode-bool", true);
	EXPECT_EQ(refuse("NOT_ENOUGH"), "You don't have enough for that.(code:4)");
	EXPECT_EQ(refuse("7"), "(code:7)");
	// Both globals point at locals of this test and must be cleared before those go.
	gConfig = nullptr;
	gTexts = nullptr;
}

TEST_F(GameServerTest, FlowsWaitForAnswersTimeoutsAndRefusals)
{
	auto ask = [this](const char *what, TabOf<RequestResult> tab) {
		layer->call("ask", flow([this, what, tab](Context &c) -> Flow<> {
						RequestResult result = co_await c.call("request", tab);
						// 12345 would show that a result had neither a timeout nor a code.
						write(std::string(what) + " " +
							  (result.isTimeout ? "timeout" : std::to_string(result.code.value_or(12345))));
					}));
	};
	// Before the login the flow ends at once with -1 and waits for nothing.
	ask("early", layer->tabRequest("heartbeat"));
	EXPECT_EQ(taken(), "early -1");
	logIn();
	// The delay strikes the first heartbeat, the one of "late", which gives up after 2 seconds.
	// "patient" is answered at once, "forced" tells a timeout after its 1 second all the same, and
	// "unfinished" waits 4 seconds for a push that never comes.
	server->add({.request = "heartbeat", .late = 3});
	ask("late", layer->tabRequest("heartbeat", {}, 2));
	ask("forced", layer->tabRequest("heartbeat", {}, 1, true));
	ask("patient", layer->tabRequest("heartbeat", {}, 5));
	ask("unfinished", layer->tabRequestAsync("heartbeat", {}, "playerLoaddataEnd", 4));
	EXPECT_EQ(passed(1), "patient 0 | forced timeout");
	EXPECT_EQ(passed(4), "late timeout | unfinished timeout");
}

TEST_F(GameServerTest, ALostConnectionIsToldOnceAndOpenRequestsWithIt)
{
	logIn();
	server->add({.isLost = true});
	layer->request(me, "heartbeat", {}, writesAnswer("heartbeat"));
	EXPECT_EQ(settled(), "");
	server->dropAfter(0);
	EXPECT_EQ(settled(), "TCP_CLOSE  | SERVER_DISCONNECTED LOST_CONNECT");
	EXPECT_FALSE(layer->isServerConnected);
	// The closing alone told the request nothing. This call fails it with -999, and the second
	// finds no request left to tell.
	layer->msgCenter.handlerOnSocketClose();
	layer->msgCenter.handlerOnSocketClose();
	EXPECT_EQ(taken(), "heartbeat nothing -999");
	int port = server->port();
	server.reset();
	layer->call("connect", layer->gameSocket->tabConnect("127.0.0.1", port), {"how"});
	// settle() reads through server, which is gone by now, so the frames run with pass() and not
	// with passed().
	pass(0.25);
	EXPECT_EQ(layer->v["how"].toText(), "TCP_CONNECT_FAILED");
}

TEST_F(GameServerTest, AfterABrokenLinkEachRequestHearsWhatTheServerHasDone)
{
	auto heal = [this] {
		// keepOpen() has to come before reInit(), so that the open requests outlive the new
		// connection. After the login tabLostAnswers asks what became of them.
		layer->msgCenter.keepOpen();
		layer->reInit();
		logIn();
		layer->call("lost", flow(layer.get(), &GameServer::tabLostAnswers));
		return settled();
	};
	logIn();
	server->add({.request = "heartbeat", .isCut = true});
	for (const char *name : {"done", "behind it"})
		layer->request(me, "heartbeat", {}, writesAnswer(name));
	EXPECT_EQ(settled(), "TCP_CLOSE  | SERVER_DISCONNECTED LOST_CONNECT");
	// The first heartbeat was carried out and only its answer was lost, so it is handed over late.
	// The second never got through and fails.
	EXPECT_EQ(heal(), "done {time = 1800000000} 0 | behind it nothing -999");

	server->add({.request = "heartbeat", .error = "NOT_ENOUGH", .isCut = true});
	// This cuts the very question about lost answers, so the first heal() fails and the second
	// must still find the request open.
	server->add({.request = "lostAnswers", .isCut = true});
	layer->request(me, "heartbeat", {}, writesAnswer("refused"));
	settled();
	EXPECT_EQ(heal(), "TCP_CLOSE  | SERVER_DISCONNECTED LOST_CONNECT") << "and breaks again";
	EXPECT_EQ(heal(), "refused nothing 4");

	server->add({.request = "heartbeat", .late = 60});
	layer->request(me, "heartbeat", {}, writesAnswer("slow"));
	// The limit lies between 19 and 21 seconds, well before the answer due after 60.
	EXPECT_EQ(passed(19), "");
	EXPECT_EQ(passed(2), "TCP_CLOSE  | SERVER_DISCONNECTED LOST_CONNECT") << "who waits too long has the link cut";
	// The old server is destroyed before the new one is built; a plain assignment would build the
	// new one while the old still ran.
	server.reset(); // and the server has been killed: it knows of nothing any more
	server = std::make_unique<server::Server>(server::Server::Options{.clock = [this] { return now; }, .kingdom = "mira"});
	EXPECT_EQ(heal(), "slow nothing -999");
}
