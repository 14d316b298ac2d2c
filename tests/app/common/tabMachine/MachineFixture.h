/*
 * Gives the machine tests a fixture that steps time by hand and gathers what the steps write into
 * one line of text, joined by " | ". A test installs a Tab with run, which returns what was
 * written at the start, and then calls pass for what the following frames write. Reports and log
 * output are kept aside for tests that look at them.
 */
#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/tabMachine/vandoTabMachine.h"
#include "engine/base/Log.h"

#include <gtest/gtest.h>

namespace game {

// A machine on a clock of its own, whose steps write lines that a test compares.
struct MachineTest : testing::Test {
	MachineTest()
	{
		machine.onReport = [this](auto &title, auto &text) { reports.push_back(title), lastReport = text; };
	}
	~MachineTest() override
	{
		machine.stop();
		engine::setLogSink({});
	}

	void write(const std::string &line) { lines += (lines.empty() ? "" : " | ") + line; }
	std::function<void()> writes(const std::string &line)
	{
		return [this, line] { write(line); };
	}
	std::string run(const Tab &tab)
	{
		lines.clear();
		machine.installTab(tab);
		machine.start();
		return lines;
	}
	// Hands over the lines and empties them, so that each comparison sees only what is new.
	std::string taken() { return std::exchange(lines, {}); }
	std::string pass(double seconds, double frame = 0.125)
	{
		for (int i = 0; i < std::lround(seconds / frame); i++)
			scheduler->step(frame);
		return taken();
	}

	// Has to stand before machine, whose initialiser uses it.
	engine::Ref<engine::Scheduler> scheduler = engine::make<engine::Scheduler>();
	vandoTabMachine machine{std::make_shared<SchedulerObject>(scheduler, nullptr)};
	std::string lines, lastReport;
	std::vector<std::string> reports;
	engine::LogSink quiet = engine::setLogSink([this](std::string_view line) { log.append(line).append("\n"); });
	std::string log;
};

} // namespace game
