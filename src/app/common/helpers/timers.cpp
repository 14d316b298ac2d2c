/*
 * Starts timers on the director's scheduler and moves bars and scroll contents. The functions that
 * give back a TimerHandle pass it through listed(), which enters it in gTimers; the keyed calls
 * then ask gTimers whether one is still waiting. The bar keeps its own timer in a GrowingBar view
 * instead.
 */
#include "app/common/helpers/timers.h"

#include "engine/node/Actions.h"
#include "engine/node/Director.h"
#include "engine/node/View.h"
#include "engine/widget/ProgressBar.h"
#include "engine/widget/ScrollView.h"

namespace game {

static TimerHandle listed(const gameTimerManager::Target &target, TimerHandle handle)
{
	gTimers->add(target, handle);
	return handle;
}

TimerHandle ZadadCreateTimer(const Owner &target, Scheduler::Tick fn, bool perFrame)
{
	return ZadaDCreateTimerEx(target, std::move(fn), perFrame ? 0 : 1);
}

TimerHandle ZadaDCreateTimerEx(const Owner &target, Scheduler::Tick fn, std::optional<double> time)
{
	// A missing, negative or NaN time starts nothing and gives 0; NaN fails the >= too, hence the
	// negated test.
	if (!time || !(*time >= 0))
		return 0;
	return listed(target, director().scheduler().schedule(target, std::move(fn), *time));
}

TimerHandle ZadaDCreateDelayTimer(const Owner &target, std::function<void()> fn, double delay)
{
	return listed(target, director().scheduler().after(target, delay, std::move(fn)));
}

TimerHandle ZadaDDelayCallOnce(const Owner &target, const std::string &key, std::function<void()> fn, double time,
							   bool checkHandle)
{
	if (checkHandle && gTimers->has(key))
		return 0;
	gTimers->remove(key);
	auto call = [key, fn = std::move(fn)] {
		gTimers->remove(key); // so that it may ask for the same again
		fn();
	};
	return listed({key, target}, director().scheduler().after(target, time, call));
}

TimerHandle ZadaDIntervalCallOnce(const Owner &target, const std::string &key, std::function<void()> fn, double time, bool call)
{
	TimerHandle handle = ZadaDDelayCallOnce(target, key, fn, time, true);
	// The handle is 0 while an earlier call of this key waits, so fn runs at once only when a new
	// wait begins.
	if (handle && call)
		fn();
	return handle;
}

void ZadaDCallOnNextFrame(Node &target, std::function<void()> fn)
{
	target.run(sequence({delay(0.0001), call(std::move(fn))}));
}

namespace {

struct GrowingBar : View {
	using View::View;
	bool isInit = false;
	Scheduler::Handle loadingBarTimer = 0;
};

} // namespace

void ZadaDLoadingBarAction(ProgressBar &bar, std::optional<double> endPercent, std::function<void(double)> handle, int frames)
{
	auto *growing = bar.as<GrowingBar>();
	// Ends a growth still under way, or two timers would set the same bar.
	bar.unschedule(std::exchange(growing->loadingBarTimer, 0));
	double start = bar.getPercent(), end = std::clamp(endPercent.value_or(start), 0.0, 100.0),
		   step = (end - start) / std::max(frames, 1);
	// From 20 to 80 in 30 frames a step is 2; steps up to 0.01 skip the growth.
	if (!std::exchange(growing->isInit, true) || std::abs(step) <= 0.01) {
		bar.setPercent(end);
		if (handle)
			handle(bar.getPercent());
		return;
	}
	auto grow = [=, &bar, steps = 0](double) mutable {
		// The last frame sets end itself, so rounding can't leave the bar beside it.
		bar.setPercent(++steps == frames ? end : start + step * steps);
		if (steps == frames)
			bar.unschedule(std::exchange(growing->loadingBarTimer, 0));
		if (handle)
			handle(bar.getPercent());
	};
	growing->loadingBarTimer = bar.schedule(grow);
}

void ZadaDActJumpToTop(ScrollView &scroll, double offsetY, double time)
{
	scroll.jumpToTop();
	auto content = scroll.getInnerContainer();
	// Taken after the jump: the place where the swing ends.
	Point top = content->getPosition();
	content->stopAllActions();
	content->setPosition(top.x, top.y - offsetY);
	content->run(eased(moveTo(time, top), Easing::exponentialOut()));
}

} // namespace game
