#pragma once

#include "engine/node/Scheduler.h"

namespace game {

// Brings one number to another over a while, through functions that read and set it. It is a member of who needs it, and ends
// with him; one tween runs at a time.
//
//	DOTween tween_;
//	tween_.SetEase("outSine").To([this] { return bar->getPercent(); }, [this](double now) { bar->setPercent(now); }, 80, 0.5);
//
// For a node's own place, size or look, actions do the same (engine/node/Actions.h).
class DOTween : public Owner {
public:
	explicit DOTween(Scheduler *clock = nullptr) : clock_(clock) {} // a battle's, say; else the game's
	DOTween(const DOTween &) = delete;
	~DOTween() { endLife(); }

	// It is set to where it stands before this returns. Throws while another one runs.
	DOTween &To(const std::function<double()> &getValue, std::function<void(double)> setValue, double endValue, double duration);
	DOTween &SetEase(std::string name);                  // see easingValue(); evenly unless set, and with an unknown name
	DOTween &OnComplete(std::function<void()> callback); // of this one and later ones; it may start the next
	DOTween &Kill(bool doComplete = false);              // where it is; or at its end, which is told then
	bool IsRun() const { return timeHandler_ != 0; }

private:
	Scheduler &clock() const;
	void step(double seconds);
	void stop();

	Scheduler *clock_;
	std::string easeType_ = "linear";
	std::function<void()> completeCallback_;
	std::function<void(double)> setValue_;
	double from_ = 0, to_ = 0, duration_ = 0, accuTime_ = 0;
	Scheduler::Handle timeHandler_ = 0;
};

} // namespace game
