/*
 * Moves a node by random offsets at each tick of the scheduler until the time is up, then puts it
 * back.
 */
#include "app/common/widgets/AnimShaker.h"

#include "app/common/ui/movement.h"
#include "engine/base/Random.h"
#include "engine/node/Director.h"

namespace game {

void AnimShaker::run(double time, const Params &params)
{
	// Must come before the position is read, or a shaken place would become the resting one.
	stop();
	if (isMovementCalm())
		return;
	init_ = node.getPosition();
	params_ = params;
	totalTime_ = time;
	// by the global time: a battle that is paused or speeds up shakes the same
	scheduler_ = director().scheduler().schedule(*this, [this](double dt) { shake(dt); }, params.interval);
}

void AnimShaker::shake(double dt)
{
	if (time_ >= totalTime_) {
		stop();
		return;
	}
	time_ += dt;
	auto offset = [this] { return randomWhole(-params_.diff_max, params_.diff_max) * randomReal() * params_.diff_scale; };
	double x = offset(), y = offset();
	// Counted from the resting place, so the offsets don't add up.
	node.setPosition(init_.x + x, init_.y + y);
}

void AnimShaker::stop()
{
	// Without a run init_ may be stale, so the node stays untouched.
	if (!scheduler_)
		return;
	if (hasDirector())
		director().scheduler().unschedule(scheduler_);
	scheduler_ = 0;
	time_ = 0;
	node.setPosition(init_);
}

} // namespace game
