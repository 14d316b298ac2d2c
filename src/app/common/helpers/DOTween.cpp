/*
 * Drives one number from its start to its end value on scheduler ticks. To() reads the start,
 * schedules step() and runs it once with 0 seconds; each step adds its time and hands the eased
 * value to the setter. A duration of 0 is therefore over before To() returns.
 */
#include "app/common/helpers/DOTween.h"

#include "engine/node/Director.h"
#include "engine/node/Easing.h"

#include <cmath>
#include <stdexcept>

namespace game {

static double numberOr0(double value)
{
	return std::isnan(value) ? 0 : value;
}

Scheduler &DOTween::clock() const
{
	return clock_ ? *clock_ : director().scheduler();
}

DOTween &DOTween::To(const std::function<double()> &getValue, std::function<void(double)> setValue, double endValue,
					 double duration)
{
	if (IsRun())
		throw std::logic_error("please kill tween");
	setValue_ = std::move(setValue);
	from_ = numberOr0(getValue());
	to_ = numberOr0(endValue);
	duration_ = duration;
	accuTime_ = 0;
	timeHandler_ = clock().schedule(*this, [this](double seconds) { step(seconds); });
	step(0);
	return *this;
}

DOTween &DOTween::SetEase(std::string name)
{
	easeType_ = std::move(name);
	return *this;
}

DOTween &DOTween::OnComplete(std::function<void()> callback)
{
	completeCallback_ = std::move(callback);
	return *this;
}

void DOTween::step(double seconds)
{
	accuTime_ = std::min(accuTime_ + seconds, duration_);
	// The share of the way done: linear, 0.5 of 2 seconds gives 0.5 / 2 = 0.25, so from 20 to 80
	// the setter gets 35.
	double way = duration_ > 0 ? easingValue(easeType_, accuTime_, 0, duration_, duration_) / duration_ : 1;
	bool isThere = way >= 1 || accuTime_ >= duration_;
	// A copy, because the setter may call Kill() and To(), which would replace setValue_ while it
	// is still running.
	auto set = setValue_;
	auto life = this->life();
	auto own = timeHandler_;
	set(isThere ? to_ : from_ + (to_ - from_) * way);
	if (!isThere || life.expired() || timeHandler_ != own) // what it has set may have stopped it, or begun the next one
		return;
	stop(); // first, so that the callback may start the next one
	if (auto complete = completeCallback_)
		complete();
}

DOTween &DOTween::Kill(bool doComplete)
{
	if (!IsRun())
		return *this;
	stop();
	if (!doComplete)
		return *this;
	auto set = setValue_;
	auto complete = completeCallback_;
	set(to_);
	if (complete)
		complete();
	return *this;
}

void DOTween::stop()
{
	clock().unschedule(std::exchange(timeHandler_, 0));
}

} // namespace game
