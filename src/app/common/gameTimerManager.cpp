/*
 * Keeps a list of scheduler handles for each target, and takes a handle off its list before
 * unscheduling it. To has(), an entry whose owner has ended counts as absent, though it stays in
 * the table until add() or a removal drops it.
 */
#include "app/common/gameTimerManager.h"

#include <algorithm>

namespace game {

gameTimerManager *gTimers = nullptr;

void gameTimerManager::add(const Target &target, Handle handle)
{
	if (timers_.size() >= checkAt_) {
		std::erase_if(timers_, [](auto &entry) { return entry.first.hasEnded(); });
		// The limit follows what is left: with 50 targets still alive the next sweep comes at 100.
		checkAt_ = std::max<size_t>(64, timers_.size() * 2);
	}
	// An ended owner's entry can equal a new one at the same address. Unless it goes first, the
	// new handle would join the old list under a key that has expired.
	if (!has(target))
		timers_.erase(target);
	timers_[target].push_back(handle);
}

bool gameTimerManager::has(const Target &target) const
{
	auto found = timers_.find(target);
	return found != timers_.end() && !found->first.hasEnded();
}

bool gameTimerManager::has(const Target &target, Handle handle) const
{
	auto found = timers_.find(target);
	return has(target) && std::find(found->second.begin(), found->second.end(), handle) != found->second.end();
}

void gameTimerManager::remove(const Target &target, Handle handle)
{
	if (!has(target, handle))
		return;
	auto &handles = timers_[target];
	handles.erase(std::find(handles.begin(), handles.end(), handle));
	if (handles.empty())
		timers_.erase(target);
	scheduler_->unschedule(handle);
}

void gameTimerManager::removeHandle(const Target &target, Handle handle)
{
	while (has(target, handle))
		remove(target, handle);
}

void gameTimerManager::remove(const Target &target)
{
	if (auto listed = timers_.extract(target))
		for (Handle handle : listed.mapped())
			scheduler_->unschedule(handle);
}

void gameTimerManager::removeAll()
{
	for (auto &[target, handles] : std::exchange(timers_, {}))
		for (Handle handle : handles)
			scheduler_->unschedule(handle);
}

} // namespace game
