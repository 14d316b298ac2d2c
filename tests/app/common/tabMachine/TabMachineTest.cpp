#include "app/common/tabMachine/MachineFixture.h"
#include "engine/base/AtEnd.h"
#include "engine/node/Director.h"
#include "engine/node/View.h"

using namespace game;

TEST_F(MachineTest, StepsFollowByNumberAndFinalLabelsComeAfterWhatFollows)
{
	struct Case {
		const char *what;
		Tab tab;
		const char *lines;
	} cases[] = {
		{"a gap ends the chain", {{"s1", writes("s1")}, {"s3", writes("s3")}}, "s1"},
		{"a child in the gap",
		 {{"s1", [&](Context &c) { c.call("s2", Tab{{"s1", writes("child")}}); }}, {"s3", writes("s3")}},
		 "child | s3"},
		{"a plain final label",
		 {{"s1", writes("s1")}, {"s1_final", writes("s1_final")}, {"s2", writes("s2")}},
		 "s1 | s2 | s1_final"},
		{"a step with a catch",
		 {{"s1", writes("s1")}, {"s1_final", writes("s1_final")}, {"s1_catch", [] {}}, {"s2", writes("s2")}},
		 "s1 | s1_final | s2"},
		{"a call of nothing", {{"s1", [](Context &c) { c.call("s2", Tab()); }}, {"s3", writes("s3")}}, "s3"},
		{"a child ends its own step",
		 {{"s1", [&](Context &c) { c.call("tab1", Tab{{"s1", writes("child")}}); }},
		  {"tab2", writes("tab2")},
		  {"final", writes("final")}},
		 "child | tab2 | final"},
		{"odd spelling", {{"s1", writes("s1")}, {"s02", writes("s02")}}, "s1 | s02"},
	};
	for (auto &[what, tab, expected] : cases) {
		EXPECT_EQ(expected, run(tab)) << what;
		EXPECT_FALSE(machine.isRunning()) << what;
	}
	machine.addNextSubCache("s", 30);
	EXPECT_EQ("s1", run({{"s1", writes("s1")}, {"s02", writes("s02")}}));
}

TEST_F(MachineTest, OutputsReachTheCallerBeforeItsNextStep)
{
	std::string seen;
	run({{"s1",
		  [&](Context &c) {
			  c.v.set("o3", "old");
			  c.call("s2", Tab{{"s1", [](Context &s, std::string a, int b) { s.output(a + std::to_string(b), "y"); }}},
					 {"o1", "o2", "o3"}, "x", 7);
		  }},
		 {"s3", [&](Context &c) { seen = c.v.dump(); }}});
	EXPECT_EQ(R"({o1 = "x7", o2 = "y"})", seen);
	run({{"s1", [](Context &c) { c.output("ok", 5); }}});
	EXPECT_EQ(Value::list({"ok", 5}), machine.getOutputs());
}

TEST_F(MachineTest, AMillionIterationsThatEndAtOnceKeepTheirOrderOnTheStack)
{
	int64_t expected = 1, top = 0, deepest = 0;
	run({{"s1",
		  [&](Context &c) {
			  char here;
			  top = reinterpret_cast<intptr_t>(&here);
			  c.call("s2", g_t::tabForIndex(1, 1000000, Tab{{"s1", [&](int64_t index) {
																 char now;
																 expected += index == expected;
																 deepest = std::max(
																	 deepest, std::abs(top - reinterpret_cast<intptr_t>(&now)));
															 }}}));
		  }},
		 {"s3", writes("done")}});
	EXPECT_EQ(1000001, expected);
	EXPECT_EQ("done", lines);
	EXPECT_LT(deepest, 100000);
}

TEST_F(MachineTest, FlowsReadFromTopToBottom)
{
	struct Guard {
		std::function<void()> gone;
		~Guard() { gone(); }
	};
	auto twice = [&](Context &c, int n) -> Flow<int> {
		co_await c.call("wait", g_t::delay(0.5));
		co_return 2 * n;
	};
	Tab tab = flow([&](Context &c) -> Flow<> {
		Guard guard{writes("locals gone")};
		int result = co_await c.call("twice", twice(c, 21));
		write(std::to_string(result));
		co_await g_t::delay(1);
		write("waited");
		int first = co_await c.call("race", g_t::select(g_t::delay(3), g_t::delay(1)));
		write(std::to_string(first));
	});
	run({{"s1", [&](Context &c) { c.call("s2", tab); }}, {"s3", writes("s3")}});
	EXPECT_EQ("", pass(0.375));
	EXPECT_EQ("42", pass(0.125));
	EXPECT_EQ("waited", pass(1));
	EXPECT_EQ("2 | locals gone | s3", pass(1));
	run(tab);
	machine.stop();
	EXPECT_EQ("locals gone", taken());
	EXPECT_EQ("", pass(5));
}

namespace {

[[noreturn]] void fail(const char *what)
{
	throw std::runtime_error(what);
}

class FailsAtBirth : public vandoContext {
public:
	FailsAtBirth() { fail("birth"); }
	STEPS(FailsAtBirth)
};

} // namespace

TEST_F(MachineTest, AFlowMayLookBackAtItsScreenWhenThatHasClosed)
{
	struct Screen : engine::View {
		using View::View;
		Flow<> play(Context &c, MachineTest *test)
		{
			engine::AtEnd over{[this, test] { test->write("over " + node.getName()); }};
			co_await c.call("wait", g_t::delay(1));
			test->write("too late");
		}
	};
	engine::Director director;
	auto node = engine::make<engine::Node>();
	node->setName("map");
	run(Tab{{"s1",
			 [&](Context &c) {
				 c.call("play", flow(node->as<Screen>(), &Screen::play, this));
				 c.call("stopped", [&](Context &own) {
					 own.stop();
					 return node->as<Screen>()->play(own, this);
				 });
			 }},
			{"event", g_t::empty_event}});
	node->dispose();
	node = nullptr;
	director.frame(0.1);
	EXPECT_EQ("over map", pass(2));
}

TEST_F(MachineTest, AnErrorIsReportedWithItsPlaceAndTheFlowGoesOn)
{
	struct Case {
		const char *what;
		Tab tab;
		const char *lines, *stack; // the innermost line of the report's first stack
	} cases[] = {
		{"a step", {{"s1", [] { fail("x"); }}, {"s2", writes("s2")}}, "s2", "root:self,s1"},
		{"a child's step",
		 {{"s1", [](Context &c) { c.call("s2", Tab{{"s1", [] { fail("x"); }}}); }}, {"s3", writes("s3")}},
		 "s3",
		 "s2:self,s1"},
		{"a final label",
		 {{"s1", writes("s1")}, {"s1_final", [] { fail("x"); }}, {"final", writes("final")}},
		 "s1 | final",
		 "root:self,s1"},
		{"a final",
		 {{"s1", [](Context &c) { c.call("s2", Tab{{"final", [] { fail("x"); }}}); }}, {"s3", writes("s3")}},
		 "s3",
		 "s2:self,dispose"},
		{"a catch", {{"s1", [] { fail("y"); }}, {"catch", [] { fail("x"); }}, {"s2", writes("s2")}}, "s2", "root:self,s1"},
		{"an update",
		 {{"s1_update", [n = 0](Context &c) mutable { n++ ? c.stop() : fail("x"); }}, {"s1", [] {}}, {"final", writes("final")}},
		 "final",
		 "s1:self,update"},
		{"an event",
		 {{"s1",
		   [](Context &c) {
			   c.notify("m");
			   c.stop();
		   }},
		  {"event", [] { fail("x"); }},
		  {"final", writes("final")}},
		 "final",
		 "root:self,notify"},
		{"a class that fails at its birth",
		 {{"s1", [](Context &c) { c.call<FailsAtBirth>("s2"); }}, {"s2", writes("s2")}},
		 "s2",
		 "root:s2,call"},
		{"a loop's condition",
		 {{"s1", [](Context &c) { c.call("s2", g_t::tabWhile([]() -> bool { fail("x"); }, Tab{{"s1", [] {}}})); }},
		  {"s3", writes("s3")}},
		 "s3",
		 "s2:self,s1"},
		{"a flow",
		 {{"s1",
		   [](Context &c) {
			   c.call("s2", [](Context &) -> Flow<> {
				   co_await g_t::delay(0);
				   fail("x");
			   });
		   }},
		  {"s3", writes("s3")}},
		 "s3",
		 "s2:await,call"},
		{"anything thrown", {{"s1", [] { throw 5; }}, {"s2", writes("s2")}}, "s2", "root:self,s1"},
	};
	for (auto &[what, tab, expected, stack] : cases) {
		reports.clear();
		lastReport.clear();
		run(tab);
		for (int i = 0; i < 3; i++)
			scheduler->step(1);
		EXPECT_EQ(expected, lines) << what;
		EXPECT_FALSE(machine.isRunning()) << what;
		ASSERT_FALSE(reports.empty()) << what;
		EXPECT_NE(std::string::npos, lastReport.find("==== tabStacks ====\n{\n    [1] = {\n        " + std::string(stack)))
			<< what << "\n"
			<< lastReport;
	}
	EXPECT_EQ("an error of type int", reports[0]);
	EXPECT_NE(std::string::npos, lastReport.find("TestBody()")) << "the way to the throw";

	int stops = 0;
	gVSDebugXpCall = [&] { stops++; };
	machine.setIsLightMode(true);
	run({{"s1", [] { throw 5; }}});
	gVSDebugXpCall = nullptr;
	EXPECT_EQ(1, stops);
	EXPECT_EQ(std::string::npos, lastReport.find("root:self,s1")) << "light machines keep no places";
}

TEST_F(MachineTest, AnErrorClimbsToTheNearestHandlerThatTakesIt)
{
	std::string takes;
	auto handler = [&](const std::string &name) {
		return [&, name](Exception &e) {
			write(name + (e.isCustom ? " " + e.e.toText() : ""));
			return takes == name;
		};
	};
	auto tree = [&](std::function<void(Context &)> body) {
		return Tab{{"s1",
					[=, this](Context &c) {
						c.call("u1",
							   Tab{{"s1", body}, {"s1_catch", handler("step")}, {"catch", handler("own")}, {"s2", writes("s2")}});
					}},
				   {"u1_catch", handler("label")},
				   {"catch", handler("root")},
				   {"u2", writes("u2")}};
	};
	struct Case {
		const char *takes, *lines;
		size_t reports;
	} cases[] = {{"step", "step | s2 | u2", 0},
				 {"own", "step | own | s2 | u2", 0},
				 {"label", "step | own | label | s2 | u2", 0},
				 {"", "step | own | label | root | s2 | u2", 1}};
	for (auto &[who, expected, count] : cases) {
		reports.clear();
		takes = who;
		EXPECT_EQ(expected, run(tree([](Context &) { fail("x"); }))) << who;
		EXPECT_EQ(count, reports.size()) << who;
	}
	reports.clear();
	EXPECT_EQ("step 7 | own 7 | label 7 | root 7 | s2 | u2", run(tree([](Context &c) { c.throw_(7); })));
	EXPECT_TRUE(reports.empty()) << "nobody has to take what was thrown on purpose";
}

TEST_F(MachineTest, ContextsEndInAFixedOrder)
{
	auto child = [&](const std::string &name) { return Tab{{"event", g_t::empty_event}, {"final", writes(name)}}; };
	Tab tab{{"s1",
			 [&](Context &c) {
				 c.call("a", child("a1"));
				 c.call("a", child("a2"));
				 c.call("b", child("b"));
			 }},
			{"a_final", writes("a label")},
			{"a1", writes("after a")},
			{"b1", writes("after b")},
			{"event", g_t::empty_event},
			{"final", writes("final")}};
	run(tab);
	machine.root()->stop("a");
	EXPECT_EQ("a1 | a label | after a | a2 | a label | after a", taken());
	machine.root()->abort("b");
	EXPECT_EQ("b", taken());
	run(tab);
	machine.stop();
	EXPECT_EQ("b | a2 | a label | a1 | a label | final", taken()) << "newest first, and no step follows";
}

TEST_F(MachineTest, MessagesGoDownDepthFirstUntilSomebodyTakesThem)
{
	auto hears = [&](const std::string &name) {
		return [&, name](Value message) {
			write(name);
			return message.text() == name;
		};
	};
	run({{"s1",
		  [&](Context &c) {
			  c.call("a", Tab{{"s1", [&](Context &a) { a.call("c", Tab{{"event", hears("c")}}); }}, {"event", hears("a")}});
			  c.call("b", Tab{{"event", hears("b")}});
			  c.call("quiet", Tab{{"event", g_t::empty_event}});
		  }},
		 {"a_event", hears("a label")},
		 {"event", hears("root")}});
	struct Case {
		const char *message;
		int level;
		const char *lines;
	} cases[] = {{"", 1, "root"},
				 {"", 2, "root | a label | a | b"},
				 {"", Context::allLevels, "root | a label | a | c | b"},
				 {"a label", Context::allLevels, "root | a label"}};
	for (auto &[message, level, expected] : cases) {
		EXPECT_EQ(level == Context::allLevels && *message, machine.notify(message, level));
		EXPECT_EQ(expected, taken());
	}
	machine.getObject("a.c")->upwardNotify("a");
	EXPECT_EQ("c | a label | a", taken());
	EXPECT_EQ("\nroot\n a\n  c\n b\n quiet", machine.root()->getTreeMsg());
}

TEST_F(MachineTest, ContextsWaitForOthersAnywhereInTheTree)
{
	Tab stays{{"s1", [](Context &c) { c.output("out"); }}, {"event", g_t::empty_event}};
	run({{"event", g_t::empty_event}});
	Context &root = *machine.root();
	auto waits = [&](const Tab &wait, const std::string &name) {
		root.call(name, Tab{{"s1", [&](Context &c) { c.call("s2", wait, {"got"}); }},
							{"s3", [=, this](Context &c) { write(name + " " + c.v["got"].toText()); }}});
	};
	waits(root.tabProxyByPath("x.y"), "path");
	waits(root.tabWaitStart("x"), "start");
	waits(root.tabWait({"x", "z"}, "both"), "wait");
	root.call("z", stays);
	root.call("x", Tab{{"s1", [&](Context &c) { c.call("y", stays); }}, {"event", g_t::empty_event}});
	EXPECT_EQ("start ", taken());
	waits(root.getObject("x.y")->tabProxy(), "proxy");
	root.getObject("x")->stop("y");
	EXPECT_EQ("proxy out | path ", taken());
	root.stop("z");
	EXPECT_EQ("", taken());
	root.stop("x");
	EXPECT_EQ("wait true", taken());
	EXPECT_EQ("\nroot", root.getTreeMsg());
}

TEST_F(MachineTest, ASubtreeCanHaveItsOwnClock)
{
	run({{"s1",
		  [&](Context &c) {
			  c.call("t1", g_t::delay(1));
			  c.call("clock", g_t::schedulerCtrl(c));
			  c.call("u1", g_t::skipFrames(3));
		  }},
		 {"t2", writes("t2")},
		 {"u2", writes("u2")}});
	auto clock = machine.root()->getScheduler();
	clock->pause();
	EXPECT_EQ("", pass(9));
	clock->resume();
	clock->setTimeScale(2);
	EXPECT_EQ("u2", pass(0.375));
	EXPECT_EQ("t2", pass(0.125));
	machine.root()->stop("clock");
	EXPECT_EQ(nullptr, machine.root().get());
}

TEST_F(MachineTest, LoopsEndWhenTheirBodyBreaks)
{
	auto body = [&](const std::string &last) {
		return Tab{{"s1", [=, this](Context &c, Value a, Value b) {
						write("i" + a.toText() + b.toText());
						if (a.toText() + b.toText() == last)
							c.break_();
					}}};
	};
	int n = 0;
	struct Case {
		const char *what;
		Tab loop;
		const char *lines;
	} cases[] = {
		{"index", g_t::tabForIndex(1, 9, body("3")), "i1 | i2 | i3"},
		{"empty index", g_t::tabForIndex(2, 1, body("")), ""},
		{"list", g_t::tabForIpairs(Value::list({"a", "b", "c"}), body("2b")), "i1a | i2b"},
		{"table", g_t::tabForPairs(Value::table({{"x", 1}, {"y", 2}}), body("")), "ix1 | iy2"},
		{"while", g_t::tabWhile([&] { return ++n < 4; }, body("none")), "i | i | i"},
		{"do", g_t::tabDoWhile(body("none"), [] { return false; }), "i"},
	};
	for (auto &[what, loop, expected] : cases)
		EXPECT_EQ(expected, run({{"s1", [&, l = loop](Context &c) { c.call("s2", l); }}})) << what;
}

namespace {

// a class tab, and one that stands on it: s2 is replaced, s3 added
class Login : public vandoContext {
public:
	explicit Login(MachineTest &to) : test(to) {}
	STEPS(Login, s1, s1_event, s2, catch_, final)

protected:
	static constexpr auto s1_event = empty_event;
	void s1() { test.write("login s1"); }
	virtual void s2() { test.write("login s2"); }
	bool catch_(Exception &e)
	{
		test.write("caught " + e.errorMsg);
		return true;
	}
	void final() { test.write("login final"); }
	MachineTest &test;
};

class LongLogin : public Login {
public:
	using Login::Login;
	STEPS_ON(LongLogin, Login, s3, tick)

private:
	void s2() override { fail("s2"); }
	void s3() { test.write("long s3"); }
	void tick()
	{
		test.write("tick");
		stop();
	}
};

} // namespace

TEST_F(MachineTest, AClassListsItsStepsAndAnotherMayStandOnIt)
{
	run(Tab{{"s1", [&](Context &c) { c.call("s2", Tab::of<LongLogin>(std::ref(*this))); }}, {"s3", writes("s3")}});
	EXPECT_EQ("login s1", taken());
	EXPECT_EQ("\nroot\n s2(LongLogin)\n  s1", machine.root()->getTreeMsg());
	machine.getObject("s2")->stop("s1");
	EXPECT_EQ("caught s2 | long s3", taken());
	EXPECT_EQ("tick | login final | s3", pass(1));
}
