/*
 * Makes an unannounced complaint on the console fail the running test, and likewise an announced
 * one that didn't come. The listener sets the sink before the fixture is built and removes it
 * after the fixture is gone, so complaints from its constructor and destructor count too.
 */
#include "support/Complaints.h"

#include "app/play/coveredTaps.h"
#include "engine/base/Faults.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <map>
#include <mutex>
#include <utility>

namespace test {

namespace {

// Jobs complain from their own threads.
std::mutex mutex;
std::map<std::string, bool> expected; // and whether it has come

void hear(std::string_view line)
{
	std::lock_guard lock(mutex);
	bool isExpected = false;
	// No break, as one line may answer several expected parts.
	for (auto &[part, hasCome] : expected)
		if (line.find(part) != line.npos)
			isExpected = hasCome = true;
	if (!isExpected)
		ADD_FAILURE() << "the console complains: " << line;
}

struct Watch : testing::EmptyTestEventListener {
	void OnTestStart(const testing::TestInfo &) override
	{
		engine::setLogSink({}); // what was told in another test is told again
		engine::setFaultSink(hear);
		game::coveredTaps.clear();
	}
	// hear() holds the mutex while it reports a failure, so locking it here would hang.
	void OnTestPartResult(const testing::TestPartResult &result) override
	{
		if (result.failed()) // perhaps because of these
			for (auto &tap : std::exchange(game::coveredTaps, {}))
				std::printf("  before that, %s\n", tap.c_str());
	}
	void OnTestEnd(const testing::TestInfo &) override
	{
		engine::setFaultSink({});
		for (auto &[part, hasCome] : std::exchange(expected, {}))
			EXPECT_TRUE(hasCome) << "the console should have complained: " << part;
	}
};

} // namespace

void expectComplaint(const std::string &part)
{
	std::lock_guard lock(mutex);
	expected.emplace(part, false);
}

void watchComplaints()
{
	// The list of listeners owns it from here on.
	testing::UnitTest::GetInstance()->listeners().Append(new Watch);
}

} // namespace test
