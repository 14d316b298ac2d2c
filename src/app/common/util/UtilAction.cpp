/*
 * Tweens that are driven from outside. Each factory wraps a function of the node and a progress p,
 * and updateByTime turns the time passed so far into that p, ending at exactly 1.
 * startWithDuration has to come first, since it sets the node and the duration that the updates
 * work with. Start and end are captured by value when the action is made.
 */
#include "app/common/util/UtilAction.h"

#include "app/common/util/util.h"
#include "engine/node/View.h"

namespace game::util {

void Action::startWithDuration(const Ref<Node> &node, double duration)
{
	node_ = node;
	duration_ = duration;
}

void Action::updateByTime(double dt)
{
	// Cut to the duration, so the comparison below is exact: 0.9 and a step of 0.3 give 1 of 1.
	// Taking 1 at the end also avoids dividing by a duration of 0.
	elapsed_ = std::min(elapsed_ + dt, duration_);
	bool isEnd = elapsed_ == duration_;
	update_(node_.get(), isEnd ? 1 : elapsed_ / duration_);
	// A copy is called, since replacing this action would destroy the stored function while it
	// runs.
	if (auto finished = finishCb_; isEnd && finished) // it may put the next tween in this one's place
		finished();
}

static double mix(double from, double to, double p)
{
	return from + (to - from) * p;
}

Action MoveTo(Point startPos, Point endPos)
{
	return Action([=](Node *node, double p) { node->setPosition(startPos + (endPos - startPos) * p); });
}

namespace {

struct OriginScale : View {
	using View::View;
	// Read when this view is made. ScaleTo multiplies by it: from 0.5 to 1 on a node of scale 2
	// runs from 1 to 2.
	double scale = node.getScale();
};

} // namespace

Action ScaleTo(double startScale, double endScale)
{
	return Action([=](Node *node, double p) { node->setScale(mix(startScale, endScale, p) * node->as<OriginScale>()->scale); });
}

Action RotateTo(double startAngle, double endAngle)
{
	return Action([=](Node *node, double p) { node->setRotation(mix(startAngle, endAngle, p)); });
}

Action Rotate3DTo(Vec3 start, Vec3 end)
{
	return Action([=](Node *node, double p) { node->setRotation3D(vec3Add(start, vec3Mul(vec3Sub(end, start), p))); });
}

Action FadeTo(double startOpacity, double endOpacity)
{
	return Action([=](Node *node, double p) { node->setOpacity(mix(startOpacity, endOpacity, p)); });
}

Action FadeTimeTo(double startOpacity, double midOpacity, double endOpacity, double time)
{
	return Action([=](Node *node, double p) {
		// time is the share of p at which midOpacity is reached. With 0.25, the second leg is half
		// done at p = 0.625, as 0.375 / 0.75 = 0.5.
		node->setOpacity(p <= time ? mix(startOpacity, midOpacity, p / time)
								   : mix(midOpacity, endOpacity, (p - time) / (1 - time)));
	});
}

Action DeepTo(double startDeep, double endDeep)
{
	return Action([=](Node *node, double p) {
		int z = static_cast<int>(std::lround(mix(startDeep, endDeep, p)));
		if (z != node->getLocalZOrder()) // or it would go to the top of its equals each time
			node->setLocalZOrder(z);
	});
}

Action ColorTo(Color startColor, Color endColor)
{
	return Action([=](Node *node, double p) {
		auto channel = [p](uint8_t from, uint8_t to) {
			// The cast cuts off decimals, so 0.5 is added to round: halfway from 0 to 255 is 127.5
			// and becomes 128. The clamp keeps the sum within a byte.
			return static_cast<uint8_t>(std::clamp(mix(from, to, p) + 0.5, 0.0, 255.0));
		};
		node->setColor({channel(startColor.r, endColor.r), channel(startColor.g, endColor.g), channel(startColor.b, endColor.b)});
	});
}

Action EllipseTo(double startAngle, double endAngle, Point origin, double a, double b)
{
	return Action([=](Node *node, double p) { node->setPosition(getEllipsePos(mix(startAngle, endAngle, p), origin, a, b)); });
}

Action ValueTo(std::function<void(double value)> setValue, double startValue, double endValue)
{
	return Action([=](Node *, double p) { setValue(mix(startValue, endValue, p)); });
}

} // namespace game::util
