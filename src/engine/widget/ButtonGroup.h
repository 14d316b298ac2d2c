#pragma once

#include "engine/node/Touch.h"

#include <map>

namespace engine {

// Keeps the buttons of a screen from reacting together when several fingers press them at once: a button
// claims each touch phase before it acts on it, and claims live until the next frame, or the interval.
class ButtonGroup : public Node {
public:
	static Ref<ButtonGroup> create() { return make<ButtonGroup>(); }
	const char *kind() const override { return "ButtonGroup"; }

	void setInterval(double seconds) { interval_ = seconds; }
	void setEvent(const Node &button, TouchPhase phase);
	bool hasEvent(const Node &button, TouchPhase phase) const; // another button has claimed it

private:
	std::map<TouchPhase, uint64_t> events_; // to the identity of the button
	double interval_ = 0;
	bool isRunning_ = false; // the claims are about to be cleared
};

} // namespace engine
