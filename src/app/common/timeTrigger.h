#pragma once

#include "engine/node/Scheduler.h"

#include <optional>

namespace game {

// Calls back at a moment of the server's time, or after some seconds: cooldowns, ends of events, time-outs.
//
// Times are seconds, read from the server's clock, which may jump. Each callback comes once, between
// others of the same frame in the order of their times.
class timeTrigger {
public:
	using Handle = uint64_t; // 0 is none
	using Clock = std::function<double()>;

	timeTrigger(Ref<Scheduler> scheduler, Clock serverTime);
	~timeTrigger();
	timeTrigger(const timeTrigger &) = delete;

	// Automatic ones end with the login; contexts, which end theirs themselves, ask for others.
	Handle register_(const Owner &owner, double serverTime, std::function<void()> callback, bool isAuto = true);
	Handle timeout(const Owner &owner, double seconds, std::function<void()> callback, bool isAuto = true);
	void unregister(Handle handle); // always harmless
	void unregisterAllAuto();
	void updateTime(Handle handle, double serverTime);
	double serverTime() const { return serverTime_(); }
	std::optional<double> getRemainTime(Handle handle) const; // none once it has fired

private:
	struct Trigger {
		Handle handle;
		Owner::Life owner;
		double time;
		bool isServerTime, isAuto; // else on the scheduler's clock
		std::function<void()> callback;
	};
	double remaining(const Trigger &trigger) const;
	void fire();

	struct : Owner {
	} self_;
	Ref<Scheduler> scheduler_;
	Clock serverTime_;
	std::vector<Trigger> triggers_;
	Handle last_ = 0, frame_ = 0;
};

extern timeTrigger *gTimeTrigger;

} // namespace game
