#include "app/common/tabMachine/tabMachineTest.h"

#include "engine/base/Log.h"
#include "engine/node/Director.h"

#include <gtest/gtest.h>

using namespace game;

// Runs each of the developers' tables for some minutes and compares what it writes itself.
TEST(TabMachineTest, DevelopersTablesWriteWhatHappens)
{
	engine::Director director;
	std::string lines;
	engine::LogSink quiet = engine::setLogSink([&](std::string_view line) {
		for (std::string_view machine : {"start ", "call ", "stop ", "throw exception ", "uncaught", "root", " "})
			if (line.starts_with(machine))
				return;
		lines.append(lines.empty() ? "" : "|").append(line);
	});
	tabMachineTest tests;
	struct Case {
		const char *name;
		const char *first, *last; // of what it writes
		bool ends = true;
	} cases[] = {
		{"all", "hello world|test next call|tick 1|tick 2|tick 3|tick 4|tick 5|tick 6|H|", "|Hello World"},
		{"call_all", "hello|hello world|test next call|hello world|", "|s3 call all return|Hello World|s5 call all return"},
		{"empty", "", ""},
		{"except1", "catch s2|catch|s3 9|", "|s3 0|catch s3|catch"},
		{"except2", "u1 start1|s1 catch|s2 5|s2 catched but not receive|u1 catched|s3 10|", "|s3 0|s3 catched|u1 catched"},
		{"extTrigger", "inner s1", "inner s1", false},
		{"final", "00000|u1|u1 final|mmmm|m1.s1 final|tick|m1 final|t1 final|", "final"},
		{"helloWorld", "hello world", "hello world"},
		{"helloWorldEx", "H|He|Hel|", "|Hello World Ex"},
		{"join", "H|", "|t1 m1 joined"},
		{"lifetime", "h|w|he|wo|", "|hello|world"},
		{"notifyOpt", "", ""},
		{"outputs", "H|", "|o1 o1-value|o2 o2-value|o3 "},
		{"proxy", "t|", "|pppppppppppppp|oooooooooooooo"},
		{"select", "H|", "|select done"},
		{"tabBreak", "[|[]|[|[1|[1]|", "|[2-mmmmm]|break"},
		{"tabDoWhile", "[|[]|[|[1|[1]|", "|[999999999]"},
		{"tabForIndex", "[|[1|[1]|[|[2|", "|[999999999]"},
		{"tabForPairs", "[|[a|[ab|", "|[gg-This is innevetable]"},
		{"tabWhile", "[|[]|[|[1|[1]|", "|[999999999]"},
		{"tick", "tick:15 |tick:14 |", "|tick:1 "},
		{"timeScale", "C|C|", ""},
		{"updateInterval", "self:update 0.5|self:update 0.5|self:update 0.5|", "", false},
	};
	for (auto &[name, first, last, ends] : cases) {
		lines.clear();
		tests.testTab(name);
		for (int i = 0; i < 4000 && tests.g_tabMachine()->isRunning(); i++)
			director.frame(0.5);
		EXPECT_TRUE(lines.starts_with(first)) << name << ": " << lines.substr(0, 300);
		EXPECT_TRUE(lines.ends_with(last)) << name << ": " << lines.substr(lines.size() - std::min<size_t>(lines.size(), 300));
		EXPECT_EQ(ends, !tests.g_tabMachine()->isRunning()) << name;
	}
	EXPECT_EQ(29u, tests.names().size());
	tests.testTab("empty"); // ends the one before it
	engine::setLogSink({});
}
