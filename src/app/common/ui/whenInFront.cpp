/*
 * Polls by a timer on the node until the top view contains it and it is shown, then ends the timer
 * and calls back once.
 */
#include "app/common/ui/whenInFront.h"

#include "app/common/ui/UIMgr.h"

namespace game {

void whenInFront(engine::Node &node, std::function<void()> tell)
{
	// Shared, because the timer's function is built before schedule returns the handle that it
	// needs.
	auto waiting = std::make_shared<Scheduler::Handle>(0);
	*waiting = node.schedule([&node, waiting, tell = std::move(tell)](double) {
		auto top = gUIMgr->getStackTop();
		if (!top || !node.isInside(top->node) || !node.isShown())
			return;
		auto now = tell; // it goes with its timer
		node.unschedule(*waiting);
		now();
	});
}

} // namespace game
