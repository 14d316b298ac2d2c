#pragma once

#include "engine/node/Action.h"
#include "engine/node/Scheduler.h"

#include <memory>
#include <optional>

namespace game {

// The clock of a subtree of contexts: all their timers are made through it, and nodes that shall pause
// and speed up with them take its engine scheduler and action manager.
class SchedulerObject : public Owner {
public:
	// Whoever may pause and scale it: a running g_t::schedulerCtrl.
	struct Control {
		virtual ~Control() = default;
		virtual void pause() = 0;
		virtual void resume() = 0;
		virtual bool isPaused() const = 0;
		virtual void setTimeScale(double scale) = 0;
		virtual std::optional<double> getTimeScale() const = 0; // none until one was set
	};

	SchedulerObject(Ref<Scheduler> scheduler, Ref<ActionManager> actions, std::shared_ptr<Control> control = nullptr)
		: scheduler_(std::move(scheduler)), actions_(std::move(actions)), control_(std::move(control))
	{
	}

	uint64_t createTimer(const Owner &owner, std::function<void(double)> callback, double interval = 0)
	{
		return scheduler_->schedule(owner, std::move(callback), interval);
	}
	void destroyTimer(uint64_t handle) { scheduler_->unschedule(handle); }

	const Ref<Scheduler> &getVandoScheduler() const { return scheduler_; }
	const Ref<ActionManager> &getActionManager() const { return actions_; }
	bool isUsingDirectorScheduler() const;

	void pause() { control_ ? control_->pause() : void(); }
	void resume() { control_ ? control_->resume() : void(); }
	bool isPaused() const { return control_ && control_->isPaused(); }
	void setTimeScale(double scale) { control_ ? control_->setTimeScale(scale) : scheduler_->setTimeScale(scale); }
	std::optional<double> getTimeScale() const { return control_ ? control_->getTimeScale() : scheduler_->timeScale(); }

private:
	Ref<Scheduler> scheduler_;
	Ref<ActionManager> actions_;
	std::shared_ptr<Control> control_;
};

} // namespace game
