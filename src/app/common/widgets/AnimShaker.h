#pragma once

#include "engine/node/View.h"

namespace game {

// Shakes its node about its place for a while and puts it back exactly: hits in battles. Not for players who want calm.
//
//	battleView.as<AnimShaker>()->run(0.167, {.diff_max = 10});
class AnimShaker : public View {
public:
	using View::View;

	struct Params {
		int diff_max = 8;       // the largest step
		double interval = 0.01; // seconds between two
		double diff_scale = 1;  // applied to each
	};
	void run(double time, const Params &params); // ends a running shake first
	void run(double time) { run(time, Params()); }
	void stop();
	bool isRunning() const { return scheduler_ != 0; }

private:
	void shake(double dt);

	Point init_; // the place it returns to
	Params params_;
	double totalTime_ = 0, time_ = 0;
	Scheduler::Handle scheduler_ = 0;
};

} // namespace game
