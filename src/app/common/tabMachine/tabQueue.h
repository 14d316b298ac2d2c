#pragma once

#include "app/common/tabMachine/vandoContext.h"

#include <deque>

namespace game {

// Runs step tables one at a time, those of higher priority first: the first added among equals.
//
// It is a context that stays until it is stopped, with whatever waits. The running table is its child "t1".
class tabQueue : public vandoContext {
public:
	// What happens when a table with the same tag is waiting already.
	enum DUPLICATE_ACTION { NONE, REPLACE, IGNORE, MERGE };
	struct Task {
		Tab tab;
		double priority = 0;
		Value tag = {}; // no tag is a tag too
		DUPLICATE_ACTION duplicateAction = NONE;
		std::function<Task(const Task &added, const Task &waiting)> merge = {};
	};
	STEPS(tabQueue, s1, t2, event)

	void add(Task task); // starts at once when nothing runs
	void removeAllByTag(const Value &tag);
	Ref<vandoContext> getCurTask() const { return getSub("t1"); }

private:
	void s1() {}
	void t2() { _startNextTask(); }
	void _startNextTask();
	void _addToQueueByPriority(Task task);

	std::vector<Task> _queue; // the next one last
	bool isStarting_ = false;
};

} // namespace game
