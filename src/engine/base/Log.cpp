/*
 * Sends lines to a replaceable sink or, without one, to stderr, from whatever thread calls. News
 * can be hidden on the console; trouble can't. A fault takes the path of trouble first and then
 * also goes to the fault sink, if one is set. One mutex guards the shared state.
 */
#include "engine/base/Faults.h"

#include <cstdio>
#include <mutex>
#include <unordered_set>

namespace engine {

namespace {

// Where lines go is the process's, like the console itself; jobs on other threads write too.
struct Console {
	std::mutex mutex;
	LogSink sink, faultSink;
	std::unordered_set<std::string> reported;
	bool showsNews = true;
};

Console &console()
{
	static Console instance;
	return instance;
}

} // namespace

static void write(std::string_view line, bool isNews)
{
	Console &to = console();
	std::unique_lock lock(to.mutex);
	// The sink is copied and called without the lock, so that it may log or replace the sink
	// itself without a deadlock.
	if (LogSink sink = to.sink) {
		lock.unlock();
		sink(line);
		return;
	}
	if (to.showsNews || !isNews)
		std::fprintf(stderr, "%.*s\n", static_cast<int>(line.size()), line.data());
}

void log(std::string_view line)
{
	write(line, true);
}

void reportTrouble(std::string_view line)
{
	write(line, false);
}

void hideNews()
{
	Console &to = console();
	std::lock_guard lock(to.mutex);
	to.showsNews = false;
}

void reportFault(std::string_view line)
{
	reportTrouble(line);
	Console &to = console();
	std::unique_lock lock(to.mutex);
	if (LogSink sink = to.faultSink) {
		lock.unlock();
		sink(line);
	}
}

void reportOnce(std::string_view subject, std::string_view line)
{
	{
		Console &to = console();
		std::lock_guard lock(to.mutex);
		// The subject is entered under the lock, so of two threads with the same subject just one
		// goes on to report.
		if (!to.reported.emplace(subject).second)
			return;
	}
	reportFault(line);
}

LogSink setLogSink(LogSink sink)
{
	Console &to = console();
	std::lock_guard lock(to.mutex);
	to.reported.clear(); // a new listener hears everything once
	// After the swap the parameter holds the former sink, which is returned.
	std::swap(to.sink, sink);
	return sink;
}

void setFaultSink(LogSink sink)
{
	Console &to = console();
	std::lock_guard lock(to.mutex);
	to.faultSink = std::move(sink);
}

} // namespace engine
