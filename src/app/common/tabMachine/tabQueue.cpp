/*
 * Runs queued step tables one at a time, highest priority first. A new task is either placed or
 * settled with a waiting one of the same tag, and started if nothing is running. The queue is kept
 * in ascending priority and emptied from its back.
 */
#include "app/common/tabMachine/tabQueue.h"

#include <algorithm>

namespace game {

void tabQueue::add(Task task)
{
	auto same = task.duplicateAction == NONE
					? _queue.end()
					: std::find_if(_queue.begin(), _queue.end(), [&](auto &waiting) { return waiting.tag == task.tag; });
	if (same == _queue.end()) {
		_addToQueueByPriority(std::move(task));
	} else {
		if (task.duplicateAction == IGNORE)
			return;
		if (task.duplicateAction == MERGE)
			task = task.merge(task, *same);
		// With the same priority the new task takes over the old one's place; otherwise it must be
		// sorted in again.
		if (task.priority == same->priority) {
			*same = std::move(task);
		} else {
			_queue.erase(same);
			_addToQueueByPriority(std::move(task));
		}
	}
	if (!getCurTask())
		_startNextTask();
}

void tabQueue::_addToQueueByPriority(Task task)
{
	// Stopping at an equal priority puts the newcomer further from the back, so equals run in the
	// order they came: 2 added to 1, 2, 3 lands before the old 2.
	auto place = std::find_if(_queue.begin(), _queue.end(), [&](auto &waiting) { return waiting.priority >= task.priority; });
	_queue.insert(place, std::move(task));
}

// Tables that end at once follow one another here, not inside each other.
void tabQueue::_startNextTask()
{
	if (isStarting_)
		return;
	isStarting_ = true;
	while (!_queue.empty() && !getCurTask() && !isStopped()) {
		Tab next = std::move(_queue.back().tab);
		_queue.pop_back();
		call("t1", next);
	}
	isStarting_ = false;
}

void tabQueue::removeAllByTag(const Value &tag)
{
	std::erase_if(_queue, [&](auto &waiting) { return waiting.tag == tag; });
}

} // namespace game
