/*
 * Keeps timers in a list sorted by priority, lower numbers first, and ticks those that are due
 * from step(). Ending a timer only flags it; step() walks a copy of the list and removes flagged
 * entries afterwards, so a tick may schedule or unschedule timers. A timer whose owner's life is
 * over is ended by the next step().
 */
#include "engine/node/Scheduler.h"

#include "engine/base/Errors.h"

#include <algorithm>

namespace engine {

struct Scheduler::Entry {
	Handle handle;
	int priority;
	Owner::Life owner;
	Tick tick;
	double interval, elapsed = 0;
	bool paused, once, ended = false;
	uint64_t born;      // the frame that made it, or 0 for one made between frames
	double carried = 0; // of elapsed: what the last tick has told already
};

namespace {

// One count for all schedulers, since timers move between them.
Scheduler::Handle nextHandle()
{
	static Scheduler::Handle last = 0;
	return ++last;
}

} // namespace

Scheduler::Handle Scheduler::schedule(const Owner &owner, Tick tick, double interval, bool paused, int priority)
{
	auto entry = std::make_shared<Entry>(
		Entry{nextHandle(), priority, owner.life(), std::move(tick), std::max(0.0, interval), 0, paused, false, false, 0});
	// A timer made during a running frame is passed over until the frame number changes.
	if (clock_ && clock_->running)
		entry->born = clock_->number;
	add(entry);
	return entry->handle;
}

void Scheduler::add(const std::shared_ptr<Entry> &entry)
{
	// The upper bound puts a newcomer behind its equals, so they tick in the order of adding.
	auto place = std::upper_bound(entries_.begin(), entries_.end(), entry->priority,
								  [](int p, auto &other) { return p < other->priority; });
	entries_.insert(place, entry);
}

void Scheduler::moveTo(Scheduler &other, Handle handle)
{
	auto at = std::find_if(entries_.begin(), entries_.end(), [&](auto &entry) { return entry->handle == handle; });
	if (at == entries_.end() || &other == this)
		return;
	// The entry itself moves, so its handle, elapsed time and pause stay as they were.
	auto entry = *at;
	entries_.erase(at);
	other.add(entry);
}

Scheduler::Handle Scheduler::after(const Owner &owner, double seconds, std::function<void()> callback)
{
	Handle handle = schedule(owner, [callback = std::move(callback)](double) { callback(); }, seconds);
	find(handle)->once = true;
	return handle;
}

Scheduler::Entry *Scheduler::find(Handle handle) const
{
	for (auto &entry : entries_)
		if (entry->handle == handle)
			return entry->ended ? nullptr : entry.get();
	return nullptr;
}

void Scheduler::unschedule(Handle handle)
{
	if (Entry *entry = find(handle))
		entry->ended = stale_ = true;
}

void Scheduler::setPaused(Handle handle, bool paused)
{
	if (Entry *entry = find(handle))
		entry->paused = paused;
}

bool Scheduler::isScheduled(Handle handle) const
{
	Entry *entry = find(handle);
	return entry && !entry->owner.expired();
}

void Scheduler::step(double seconds)
{
	double scaled = seconds * timeScale_;
	now_ += scaled;
	auto round = entries_; // newcomers wait; what ends meanwhile is skipped by its flag
	for (auto &entry : round) {
		if (!entry->ended && entry->owner.expired()) // paused ones too: their closures hold what they were for
			entry->ended = stale_ = true;
		if (entry->ended || entry->paused || (clock_ && clock_->running && entry->born == clock_->number))
			continue;
		entry->elapsed += scaled;
		if (entry->elapsed < entry->interval)
			continue;
		// One tick at most per step, however many intervals went by. With interval 1 and steps of
		// 0.75, the second step tells 1.5 and keeps 0.5; the third reaches 1.25 and tells 0.75, as
		// 0.5 was told before.
		double passed = entry->elapsed - entry->carried;
		entry->elapsed = entry->carried = entry->interval > 0 ? std::fmod(entry->elapsed, entry->interval) : 0;
		// Flagged before the call, so the callback already finds its own timer unscheduled.
		if (entry->once)
			entry->ended = stale_ = true;
		guarded([&] { entry->tick(passed); });
	}
	if (std::exchange(stale_, false)) {
		std::vector<std::shared_ptr<Entry>> gone; // their closures may hold the last reference to something
		for (auto &entry : entries_)
			if (entry->ended)
				gone.push_back(entry);
		std::erase_if(entries_, [](auto &entry) { return entry->ended; });
	}
}

void Scheduler::onDispose()
{
	auto gone = std::move(entries_);
	entries_.clear();
	// A step() still under way has these in its copy and skips them by the flag.
	for (auto &entry : gone)
		entry->ended = true;
}

} // namespace engine
