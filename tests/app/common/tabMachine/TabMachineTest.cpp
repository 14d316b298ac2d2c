#include "app/common/tabMachine/MachineFixture.h"

using namespace game;

TEST_F(MachineTest, StepsFollowByNumberAndFinalLabelsComeAfterWhatFollows)
{
	struct Case {
		const char *what;
		Tab tab;
		const char *lines;
	} cases[] = {
		{"a gap ends the chain", {{"s1", writes("s1")}, {"s3", writes("s3")}}, "s1"},
		{"a child in the gap", {{"s1", [&](Context &c) { c.call("s2", Tab{{"s1", writes("child")}}); }}, {"s3", writes("s3")}}, "child | s3"},
		{"a plain final label", {{"s1", writes("s1")}, {"s1_final", writes("s1_final")}, {"s2", writes("s2")}}, "s1 | s2 | s1_final"},
		{"a step with a catch", {{"s1", writes("s1")}, {"s1_final", writes("s1_final")}, {"s1_catch", [] {}}, {"s2", writes("s2")}}, "s1 | s1_final | s2"},
		{"a call of nothing", {{"s1", [](Context &c) { c.call("s2", Tab()); }}, {"s3", writes("s3")}}, "s3"},
		{"a child ends its own step", {{"s1", [&](Context &c) { c.call("tab1", Tab{{"s1", writes("child")}}); }}, {"tab2", writes("tab2")}, {"final", writes("final")}},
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
			  c.call("s2", Tab{{"s1", [](Context &s, std::string a, int b) { s.output(a + std::to_string(b), "y"); }}}, {"o1", "o2", "o3"}, "x", 7);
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
																 deepest = std::max(deepest, std::abs(top - reinterpret_cast<intptr_t>(&now)));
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
