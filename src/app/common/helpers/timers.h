#pragma once

#include "app/common/gameTimerManager.h"
#include "engine/node/Node.h"

namespace engine {
class ProgressBar;
class ScrollView;
} // namespace engine

namespace game {

// Timers by the global time that gTimers lists under their owner: they end with it, at a logout, and with
// ZadaDManagerRemoveTimer(owner, handle). Nodes have schedule() and after(), which stand still out of the scene.
using TimerHandle = Scheduler::Handle; // 0: none

// Each second, or each frame; each so many seconds, 0 for each frame.
TimerHandle ZadadCreateTimer(const Owner &target, Scheduler::Tick fn, bool perFrame = false);
TimerHandle ZadaDCreateTimerEx(const Owner &target, Scheduler::Tick fn, std::optional<double> time);
TimerHandle ZadaDCreateDelayTimer(const Owner &target, std::function<void()> fn, double delay);

// Calls that come once however often they are asked for, by a key that holds in the whole game.
//
// The latest request counts and begins the wait again; with checkHandle the waiting one counts.
TimerHandle ZadaDDelayCallOnce(const Owner &target, const std::string &key, std::function<void()> fn, double time = 0.001,
							   bool checkHandle = false);
// At most one each so many seconds, at their end; with call also at their beginning.
TimerHandle ZadaDIntervalCallOnce(const Owner &target, const std::string &key, std::function<void()> fn, double time = 0.001,
								  bool call = false);
void ZadaDCallOnNextFrame(Node &target, std::function<void()> fn); // unless its actions are stopped before

// Lets a bar grow to its new percentage; the first time it is there at once. The handle hears of each step.
void ZadaDLoadingBarAction(ProgressBar &bar, std::optional<double> endPercent = {},
						   std::function<void(double percent)> handle = {}, int frames = 30);
void ZadaDActJumpToTop(ScrollView &scroll, double offsetY = 100, double time = 0.3); // its content swings into place

} // namespace game
