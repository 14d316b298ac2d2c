#include "app/common/gameTimerManager.h"

#include <algorithm>

namespace game {

gameTimerManager *gTimers = nullptr;

bool gameTimerManager::has(const Target &target, Handle handle) const
{
	auto found = timers_.find(target);
	return found != timers_.end() && std::find(found->second.begin(), found->second.end(), handle) != found->second.end();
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
	if (auto found = timers_.find(target); found != timers_.end())
		for (Handle handle : timers_.extract(found).mapped())
			scheduler_->unschedule(handle);
}

void gameTimerManager::removeAll()
{
	for (auto &[target, handles] : std::exchange(timers_, {}))
		for (Handle handle : handles)
			scheduler_->unschedule(handle);
}

} // namespace game
