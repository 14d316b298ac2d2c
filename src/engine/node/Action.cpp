/*
 * Holds pairs of a node and an action and hands the passing time to them. Stopping disposes the
 * action but leaves its entry, which step() sweeps out at its end.
 */
#include "engine/node/Action.h"

#include "engine/base/Errors.h"

#include <algorithm>

namespace engine {

void ActionManager::run(Node &node, const Ref<Action> &action)
{
	// Notes the frame in which the action began, or 0 outside of one; step() passes it over until
	// that frame is done.
	entries_.push_back({&node, action, clock_ && clock_->running ? clock_->number : 0});
	action->start(node);
}

void ActionManager::stop(const Ref<Action> &action)
{
	if (action)
		action->dispose();
}

void ActionManager::stopAll(const Node &node)
{
	// Counting by index holds when entries_ grows and moves during the loop.
	for (size_t i = 0; i < entries_.size(); i++) // an end may start others
		if (entries_[i].node == &node)
			stop(Ref<Action>(entries_[i].action));
}

Ref<Action> ActionManager::byTag(const Node &node, int tag) const
{
	for (auto &entry : entries_)
		if (entry.node == &node && entry.action && entry.action->getTag() == tag)
			return entry.action;
	return {};
}

int ActionManager::running(const Node &node) const
{
	return static_cast<int>(
		std::count_if(entries_.begin(), entries_.end(), [&](auto &entry) { return entry.node == &node && entry.action; }));
}

void ActionManager::moveTo(const Node &node, ActionManager &other)
{
	if (&other == this)
		return;
	for (auto &entry : entries_)
		if (entry.node == &node && entry.action)
			other.entries_.push_back(entry);
	std::erase_if(entries_, [&](auto &entry) { return entry.node == &node; });
}

void ActionManager::step(double seconds)
{
	// Goes over a copy, since an action may run or stop others; new ones wait for the next step.
	auto round = entries_;
	for (auto &entry : round) {
		if (!entry.action || !entry.node->isRunning() || entry.node->isPaused())
			continue;
		if (clock_ && clock_->running && entry.born == clock_->number)
			continue;
		double left = 0; // one that fails ends
		guarded([&] { left = entry.action->advance(seconds); });
		if (left < 0)
			continue;
		// Such an action leaves the list undisposed, so its keeper can run it again.
		if (entry.action->canRunAgain())
			std::erase_if(entries_, [&](auto &other) { return other.action == entry.action; });
		else
			entry.action->dispose();
	}
	std::erase_if(entries_, [](auto &entry) { return !entry.action; });
}

} // namespace engine
