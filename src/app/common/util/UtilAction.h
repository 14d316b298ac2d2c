#pragma once

#include "engine/node/Node.h"

// Tweens that their owner steps by hand: by time, or by showing any fraction of the way on any node. They run
// straight, and beyond their ends when asked to.
//
//	auto scroll = util::ValueTo([this](double offset) { setOffset(offset); }, offset, target);
//	scroll.startWithDuration(nullptr, 0.3);    // then each frame: scroll.updateByTime(dt)
//	util::MoveTo(left, middle).update(card, 0.25);
namespace game::util {

class Action {
public:
	using Update = std::function<void(Node *node, double p)>;
	explicit Action(Update update) : update_(std::move(update)) {}

	void update(const Ref<Node> &node, double p) const { update_(node.get(), p); }

	void setFinishCb(std::function<void()> cb) { finishCb_ = std::move(cb); }
	void startWithDuration(const Ref<Node> &node, double duration);
	void updateByTime(double dt);                           // the end is shown exactly; then the callback
	bool isFinish() const { return elapsed_ == duration_; } // also before the start

private:
	Update update_;
	double duration_ = 0, elapsed_ = 0;
	Ref<Node> node_;
	std::function<void()> finishCb_;
};

Action MoveTo(Point startPos, Point endPos);
Action ScaleTo(double startScale, double endScale); // times the scale that the node had before its first such tween
Action RotateTo(double startAngle, double endAngle);
Action Rotate3DTo(Vec3 start, Vec3 end);
Action FadeTo(double startOpacity, double endOpacity);
Action FadeTimeTo(double startOpacity, double midOpacity, double endOpacity, double time); // mid at that fraction of the way
Action DeepTo(double startDeep, double endDeep);                                           // the z-order
Action ColorTo(Color startColor, Color endColor);
Action EllipseTo(double startAngle, double endAngle, Point origin, double a, double b);
Action ValueTo(std::function<void(double value)> setValue, double startValue, double endValue);

} // namespace game::util
