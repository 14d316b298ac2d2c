#pragma once

#include "engine/node/Node.h"

namespace engine {

// Lets a node give way under the finger and come back, about its middle whatever its anchor is.
//
// Time runs on the director's clock, so neither a paused battle nor stopAllActions() leaves it small,
// and what others do to its scale meanwhile counts: it always returns to the scale they gave it.
class PressLook {
public:
	void press(Node &target, double scale);
	void release();
	void settle();                        // back at once
	Point whereAtRest(Point world) const; // what would lie there if the target weren't pressed

private:
	void go(double factor, double seconds, bool springy);
	void show(double factor);

	Ref<Node> target_;
	Scheduler::Handle timer_ = 0;
	double factor_ = 1;
	Point rest_, shown_, shift_; // the scale without and with the look; how far the position was moved
};

} // namespace engine
