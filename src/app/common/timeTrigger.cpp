/*
 * Keeps a list of one-time callbacks and, whenever the scheduler calls fire, runs those whose time
 * has come. A trigger counts either on the server's clock or on the scheduler's, and remaining
 * picks the right one for both firing and queries.
 */
#include "app/common/timeTrigger.h"

#include <algorithm>

namespace game {

timeTrigger *gTimeTrigger = nullptr;

timeTrigger::timeTrigger(Ref<Scheduler> scheduler, Clock clock) : scheduler_(std::move(scheduler)), serverTime_(std::move(clock))
{
	frame_ = scheduler_->schedule(self_, [this](double) { fire(); });
}

timeTrigger::~timeTrigger()
{
	scheduler_->unschedule(frame_);
}

timeTrigger::Handle timeTrigger::register_(const Owner &owner, double time, std::function<void()> callback, bool isAuto)
{
	triggers_.push_back({++last_, owner.life(), time, true, isAuto, std::move(callback)});
	return last_;
}

timeTrigger::Handle timeTrigger::timeout(const Owner &owner, double seconds, std::function<void()> callback, bool isAuto)
{
	// Stored as a moment: 5 seconds asked for at 100 become 105 on the scheduler's clock, so a
	// jump of the server's time does not move it.
	triggers_.push_back({++last_, owner.life(), scheduler_->now() + seconds, false, isAuto, std::move(callback)});
	return last_;
}

void timeTrigger::unregister(Handle handle)
{
	std::erase_if(triggers_, [&](auto &trigger) { return trigger.handle == handle; });
}

void timeTrigger::unregisterAllAuto()
{
	std::erase_if(triggers_, [](auto &trigger) { return trigger.isAuto; });
}

// Also turns a timeout into a trigger on the server's clock. An unknown handle changes nothing.
void timeTrigger::updateTime(Handle handle, double time)
{
	for (Trigger &trigger : triggers_)
		if (trigger.handle == handle)
			trigger.time = time, trigger.isServerTime = true;
}

double timeTrigger::remaining(const Trigger &trigger) const
{
	return trigger.time - (trigger.isServerTime ? serverTime_() : scheduler_->now());
}

std::optional<double> timeTrigger::getRemainTime(Handle handle) const
{
	for (const Trigger &trigger : triggers_)
		if (trigger.handle == handle)
			return std::max(0.0, remaining(trigger));
	return {};
}

void timeTrigger::fire()
{
	// Holds handles, not pointers, because callbacks may add or remove triggers and so move the
	// others.
	std::vector<std::pair<double, Handle>> due;
	for (const Trigger &trigger : triggers_)
		if (double left = remaining(trigger); left <= 0)
			due.emplace_back(left, trigger.handle);
	// The longest overdue comes first, -3 before -1; equal times go by handle, in the order of
	// registration.
	std::sort(due.begin(), due.end());
	for (auto &[left, handle] : due) {
		auto found =
			std::find_if(triggers_.begin(), triggers_.end(), [h = handle](auto &trigger) { return trigger.handle == h; });
		if (found == triggers_.end()) // ended by one before it
			continue;
		// Taken out before the call, so the callback can change the list freely and its own handle
		// is already gone.
		Trigger trigger = std::move(*found);
		triggers_.erase(found);
		if (!trigger.owner.expired())
			trigger.callback();
	}
}

} // namespace game
