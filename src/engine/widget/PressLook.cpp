/*
 * Scales one node by a factor on the director's scheduler: press() takes the target and go() runs
 * the factor there, release() runs it back to 1, where settle() lets the target go. Each step ends
 * in show(), which works from the node's own scale in rest_.
 */
#include "engine/widget/PressLook.h"

#include "engine/node/Director.h"
#include "engine/node/Easing.h"

namespace engine {

void PressLook::press(Node &target, double scale)
{
	if (!target.isRunning())
		return;
	// Pressing the same target again goes on from the present factor; reading its scale now would
	// take a half-finished look for its own.
	if (!(target_ == &target)) {
		settle();
		target_ = Ref<Node>(&target);
		rest_ = shown_ = {target.getScaleX(), target.getScaleY()};
	}
	go(scale, 0.06, false);
}

void PressLook::release()
{
	if (target_ && target_->isRunning())
		go(1, 0.22, true);
	else
		settle();
}

void PressLook::settle()
{
	if (timer_ && hasDirector())
		director().scheduler().unschedule(timer_);
	timer_ = 0;
	if (target_)
		show(1);
	target_ = nullptr;
}

Point PressLook::whereAtRest(Point world) const
{
	if (!target_ || factor_ == 0)
		return world;
	Size size = target_->getContentSize();
	Point middle{size.width / 2, size.height / 2};
	// At factor 0.9 a finger 9 from the middle is over node point 10; at rest it would be over 9,
	// so the place where 9 lies now is returned.
	return target_->toWorld(middle + (target_->toNode(world) - middle) * factor_);
}

void PressLook::go(double factor, double seconds, bool springy)
{
	director().scheduler().unschedule(timer_);
	timer_ = director().scheduler().schedule(
		*target_, [this, from = factor_, factor, seconds, springy, elapsed = 0.0](double passed) mutable {
			elapsed += passed;
			double f = std::min(1.0, elapsed / seconds);
			if (f < 1)
				show(lerp(from, factor, springy ? Easing::backOut()(f) : Easing::cubicOut()(f)));
			else if (factor == 1)
				settle();
			else {
				show(factor);
				director().scheduler().unschedule(std::exchange(timer_, 0));
			}
		});
}

void PressLook::show(double factor)
{
	Node &node = *target_;
	Point now{node.getScaleX(), node.getScaleY()};
	if (now != shown_) // somebody has scaled it
		rest_ = now;
	factor_ = factor;
	shown_ = rest_ * factor;
	Size size = node.getContentSize();
	Point anchor = node.getAnchorPoint(), middle{size.width / 2, size.height / 2};
	if (anchor == Point{0.5, 0.5}) {
		node.setScale(shown_.x, shown_.y);
		return;
	}
	node.setScale(rest_.x, rest_.y);
	Point plain = node.transform()(middle);
	node.setScale(shown_.x, shown_.y);
	// Both transforms use the same position, so their difference is the whole shift needed. What
	// shift_ has already moved is taken off: 4 after 3 moves the node by 1.
	Point shift = plain - node.transform()(middle);
	if (shift != shift_)
		node.setPosition(node.getPosition() + shift - shift_);
	shift_ = shift;
}

} // namespace engine
