#pragma once

#include "engine/node/Object.h"

#include <memory>

namespace engine {

// Which frame runs, shared by the director and all its schedulers, so that nothing that is made
// during a frame fires in that same frame.
struct FrameClock {
	uint64_t number = 0;
	bool running = false;
};

// Calls functions every frame or every few seconds. The director has one; battles make their own,
// with a speed of their own. What is added during a step waits for the next one.
class Scheduler : public Object {
public:
	using Handle = uint64_t; // 0 is none
	using Tick = std::function<void(double seconds)>;

	explicit Scheduler(std::shared_ptr<const FrameClock> clock = nullptr) : clock_(std::move(clock)) {}

	// Interval 0: every frame. Else every so many seconds, at most once a frame, the rest carried over.
	// Lower priorities come first. Ends with the owner.
	Handle schedule(const Owner &owner, Tick tick, double interval = 0, bool paused = false, int priority = 0);
	Handle after(const Owner &owner, double seconds, std::function<void()> callback); // once; 0: at the next frame
	void unschedule(Handle handle); // harmless for ended and unknown ones, also inside the callback
	void setPaused(Handle handle, bool paused);
	bool isScheduled(Handle handle) const;
	void moveTo(Scheduler &other, Handle handle); // which goes on there under the same handle

	double timeScale() const { return timeScale_; }
	void setTimeScale(double scale) { timeScale_ = scale; }
	double now() const { return now_; } // seconds that have passed here, scaled

	void step(double seconds);

protected:
	void onDispose() override;

private:
	struct Entry;
	Entry *find(Handle handle) const;
	void add(const std::shared_ptr<Entry> &entry);

	std::vector<std::shared_ptr<Entry>> entries_; // by priority, then age
	std::shared_ptr<const FrameClock> clock_;
	double timeScale_ = 1, now_ = 0;
	bool stale_ = false;
};

} // namespace engine
