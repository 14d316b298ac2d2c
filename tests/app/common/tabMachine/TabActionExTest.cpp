#include "app/common/tabMachine/tabActionEx.h"

#include "app/common/tabMachine/MachineFixture.h"
#include "app/common/timeTrigger.h"
#include "engine/layout/Timeline.h"
#include "engine/net/Http.h"
#include "engine/net/Tcp.h"
#include "engine/node/Director.h"
#include "engine/widget/Button.h"
#include "support/until.h"

using namespace game;

TEST_F(MachineTest, MomentsOfTheServerAreAwaited)
{
	double serverTime = 100;
	timeTrigger triggers(scheduler, [&] { return serverTime; });
	gTimeTrigger = &triggers;
	run({{"s1", [](Context &c) { c.call("s2", g_t::waitForUtc(103)); }},
		 {"s3", [](Context &c) { c.call("s4", g_t::waitForTimeOut(2)); }},
		 {"s5", writes("done")}});
	triggers.unregisterAllAuto(); // a context ends its own
	serverTime = 102;
	EXPECT_EQ("", pass(3));
	serverTime = 103;
	EXPECT_EQ("", pass(2));
	EXPECT_EQ("done", pass(0.125));
	machine.stop();
	gTimeTrigger = nullptr;
}

TEST_F(MachineTest, FrameEventsAreAwaitedAndToldUpwards)
{
	engine::Director director;
	auto clip = std::make_shared<engine::Clip>();
	clip->frames = 60;
	clip->events = {{10, "Wave"}, {20, "Next"}, {30, "Wave"}, {40, "Wave"}};
	struct Case {
		const char *what;
		std::function<Tab(engine::Ref<engine::Timeline>)> wait;
		const char *lines;
	} cases[] = {
		{"one", [](auto timeline) { return g_t::waitForFrameEvent(timeline, "Next", "told"); }, "Wave | Next | done"},
		{"any", [](auto timeline) { return g_t::waitForFrameEvent(timeline); }, "done"},
		{"two of a list", [](auto timeline) { return g_t::waitForFrameEvents(timeline, {"Wave", "Never"}, "told"); },
		 "Wave | Wave | done"},
		{"all", [](auto timeline) { return g_t::getAllForFrameEvent(timeline, "told"); },
		 "Wave | Next | Wave | Wave | getAllForFrameEvent_stop | done"},
	};
	for (auto &[what, wait, expected] : cases) {
		auto timeline = engine::make<engine::Timeline>(clip);
		director.scene().run(timeline);
		run({{"s1", [&, w = wait](Context &c) { c.call("s2", w(timeline)); }},
			 {"s2_event", [&](Value message) { write(message["eventName"].toText()); }},
			 {"s3", writes("done")}});
		timeline->play();
		for (int i = 0; i < 10; i++)
			director.frame(0.125);
		EXPECT_EQ(expected, taken()) << what;
	}
	machine.stop();
}

TEST_F(MachineTest, AYesOrNoQuestionIsARaceOfTwoClicks)
{
	engine::Director director;
	auto yes = engine::make<engine::Button>(), no = engine::make<engine::Button>();
	run(flow([&](Context &) -> Flow<> {
		int answer = co_await g_t::select(g_t::click(yes), g_t::click(no));
		write(std::to_string(answer));
	}));
	no->simulateClick();
	yes->simulateClick();
	EXPECT_EQ("2", taken());
}

TEST_F(MachineTest, AnswersOfWebServersAreOutputs)
{
	engine::Http http([this] { return scheduler->now(); });
	engine::TcpListener listener;
	std::string url = "http://127.0.0.1:" + std::to_string(listener.port()) + "/a?secret=1", heard;
	auto ask = [&](const Tab &tab, const std::string &answer) {
		std::optional<engine::TcpClient> client;
		bool answered = false;
		run({{"s1", [&](Context &c) { c.call("s2", tab, {"result"}); }},
			 {"s3", [&](Context &c) { write(c.v["result"].dump()); }}});
		auto serve = [&] {
			http.poll();
			if (!client)
				client = listener.accept();
			if (!client || answered)
				return;
			heard += client->receive().data;
			size_t head = heard.find("\r\n\r\n");
			if (head == heard.npos || (heard.starts_with("POST") && heard.size() == head + 4))
				return;
			if (!answer.empty())
				client->send("HTTP/1.1 " + answer);
			client->shutdown();
			answered = true;
		};
		EXPECT_TRUE(test::until([&] { return !machine.isRunning(); }, serve));
		heard.clear();
		return taken();
	};
	EXPECT_EQ(R"({status = 404, response = "no"})", ask(g_t::tabHttpGet(url), "404 Not Found\r\nContent-Length: 2\r\n\r\nno"));
	EXPECT_EQ("{}", ask(g_t::tabHttpGet(url), "")) << "the line was cut";
	EXPECT_EQ("{status = 200, response = {a = 1}}",
			  ask(g_t::tabHttpPost(url, "x"), "200 OK\r\nContent-Length: 9\r\n\r\n {\"a\": 1}"));
	EXPECT_EQ("{status = 200}", ask(g_t::tabHttpPost(url, "x"), "200 OK\r\nContent-Length: 4\r\n\r\ndone")) << "it has arrived";
	EXPECT_EQ("nothing", ask(g_t::httpGetJson(url), "404 Not Found\r\nContent-Length: 2\r\n\r\nno"));
	EXPECT_EQ(std::string::npos, log.find("secret"));
}
