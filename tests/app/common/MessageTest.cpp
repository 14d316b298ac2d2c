/*
 * Checks the message bus and the registry of timers. The fixture's listeners add their letter to
 * one string, so a test compares who heard a message and in what order. The hard cases are
 * handlers that add or remove listeners while a message is being sent. One test also scans the
 * source tree for message names that the bus does not know.
 */
#include "app/common/gameMessageManager.h"
#include "app/common/gameTimerManager.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "support/Complaints.h"

#include <gtest/gtest.h>

using namespace game;

namespace {

struct MessageTest : testing::Test {
	MessageTest() { gMessage = &bus; }
	~MessageTest() override
	{
		gMessage = nullptr;
		engine::setLogSink({});
	}
	// Makes the end of an owner's life callable, so a test can end it while the object still
	// exists.
	struct Listener : Owner {
		void end() { endLife(); }
	};
	// The letter is written before the extra action runs, so a handler that removes itself is
	// still heard in that send.
	gameMessageManager::Handler writes(const std::string &name, std::function<void()> more = {})
	{
		return [this, name, more](const Value &) {
			heard += name;
			if (more)
				more();
		};
	}
	std::string sent()
	{
		heard.clear();
		send(message);
		return heard;
	}

	engine::FileUtils files;
	std::string log;
	engine::LogSink quiet = engine::setLogSink([this](std::string_view line) { log += line; });
	gameMessageManager bus;
	const char *message = "MESSAGE_SHOP_DATA_RET";
	std::string heard;
	Listener a, b, c;
};

} // namespace

TEST_F(MessageTest, HandlersComeAndGoDuringASend)
{
	// Starts from an empty bus and lets a act first, with b and c still to come when its action
	// runs.
	auto all = [&](std::function<void()> whatADoes) {
		bus.removeAll();
		listen(a, message, writes("a", whatADoes));
		listen(b, message, writes("b"));
		listen(c, message, writes("c"));
		return sent();
	};
	// The first text is what the send with the action gives, the second what the next send gives.
	// Removing one owner silences it at once, whereas removing all lets the current send finish. A
	// handler added during a send is heard at the end of that same send.
	struct Case {
		const char *what;
		std::function<void()> whatADoes;
		const char *first, *second;
	} cases[] = {
		{"nothing", {}, "abc", "abc"},
		{"removes itself", [&] { bus.remove(a); }, "abc", "bc"},
		{"removes one to come", [&] { bus.remove(b, message); }, "ac", "ac"},
		{"removes all", [&] { bus.removeAll(); }, "abc", ""},
		{"ends one to come", [&] { bus.remove(c); }, "ab", "ab"},
		{"listens again", [&] { listen(a, message, writes("A")); }, "abcA", "bcA"},
	};
	for (auto &[what, whatADoes, first, second] : cases) {
		EXPECT_EQ(first, all(whatADoes)) << what;
		EXPECT_EQ(second, sent()) << what;
	}
	// An owner whose life has ended can no longer listen, so registering b again has no effect.
	b.end();
	EXPECT_EQ("ac", all({}));
	EXPECT_FALSE(ZadaDIsMessageAddByTarget(b, message));
}

TEST_F(MessageTest, EndlessReturnersHearAMessageTwiceAtMost)
{
	// The lambda refers to its own variable, so each call registers the same handler anew. Without
	// a limit the send would never end.
	std::function<void()> again = [&] { listen(a, message, writes("a", again)); };
	std::function<void()> againB = [&] { listen(b, message, writes("b", againB)); };
	again();
	againB();
	EXPECT_EQ("abab", sent());
	EXPECT_EQ("abab", sent());
}

TEST_F(MessageTest, UnknownNamesAreReportedAndDoNothing)
{
	test::expectComplaint("message not define");
	listen(a, "MESSAGE_INVENTED", writes("a"));
	send("MESSAGE_INVENTED");
	EXPECT_EQ("", heard);
	EXPECT_FALSE(bus.isListening(a));
	EXPECT_NE(std::string::npos, log.find("MESSAGE_INVENTED\t: message not define\n"));
}

// A slip in a name would only show when the line runs.
TEST_F(MessageTest, EveryNameInTheSourcesIsKnown)
{
	std::string sources = engine::files().fullPath("messages") + "/../../src";
	int found = 0;
	for (auto &file : engine::files().listAll(sources)) {
		std::string text = file.isFolder ? "" : engine::files().read(sources + "/" + file.name);
		for (std::string_view prefix : {"\"MESSAGE_", "\"MSSSAGE_"})
			for (size_t at = text.find(prefix); at != text.npos; at = text.find(prefix, at + 1)) {
				// The match begins at the opening quote, so the name runs from the next character
				// to the closing quote.
				std::string name = text.substr(at + 1, text.find('"', at + 1) - at - 1);
				bool isWhole = !name.ends_with('_') && name != "MESSAGE_X"; // which stands for any in comments
				EXPECT_TRUE(!isWhole || bus.getMessageByDefine(name)) << file.name << " " << name;
				found++;
			}
	}
	// Guards against a wrong path, where an empty scan would pass without checking anything.
	EXPECT_GT(found, 500);
}

TEST(TimerRegistry, TimersEndWithTheirTarget)
{
	auto scheduler = engine::make<engine::Scheduler>();
	gameTimerManager timers(scheduler);
	struct : Owner {
	} owner;
	auto start = [&] { return scheduler->schedule(owner, [](double) {}); };
	auto first = start(), second = start(), third = start();
	timers.add(owner, first);
	timers.add(owner, second);
	// Added twice, so a single remove further down still leaves it registered, while removeHandle
	// takes it out entirely.
	timers.add(owner, second);
	timers.add("later", third);
	// A timer is stopped only through the target it was added under, so this call leaves it
	// running.
	timers.remove("other", first);
	EXPECT_TRUE(scheduler->isScheduled(first));
	timers.remove(owner, first);
	EXPECT_FALSE(scheduler->isScheduled(first));
	timers.remove(owner, second);
	EXPECT_TRUE(timers.has(owner, second));
	timers.removeHandle(owner, second);
	EXPECT_FALSE(timers.has(owner));
	timers.removeAll();
	EXPECT_FALSE(scheduler->isScheduled(third) || timers.has("later"));
}
