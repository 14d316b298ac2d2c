/*
 * Stores one button's identity per touch phase and lets a single timer clear all claims together.
 */
#include "engine/widget/ButtonGroup.h"

#include "engine/node/Director.h"

namespace engine {

void ButtonGroup::setEvent(const Node &button, TouchPhase phase)
{
	// The first claim starts the timer; later ones share its end and don't prolong it.
	if (!events_.contains(phase) && !std::exchange(isRunning_, true))
		director().scheduler().after(*this, interval_, [this] {
			events_.clear();
			isRunning_ = false;
		});
	events_[phase] = button.identity();
}

bool ButtonGroup::hasEvent(const Node &button, TouchPhase phase) const
{
	auto found = events_.find(phase);
	return found != events_.end() && found->second != button.identity();
}

} // namespace engine
