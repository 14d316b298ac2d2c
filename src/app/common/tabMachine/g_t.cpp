/*
 * Builds waits, sequences, races and loops out of small contexts, which the functions at the end
 * wrap into Tabs. Seq, Select, Bind and Loop call other tabs as named children and learn of their
 * end by that name: through a step that follows, a context_stop message or onSubStopped(). A child
 * may end inside the very call that starts it, so joins and listeners are set up before the call,
 * and Seq and Loop go round through Rounds instead of calling themselves.
 */
#include "app/common/tabMachine/g_t.h"

#include "app/common/tabMachine/vandoTabMachine.h"
#include "engine/node/Director.h"

namespace game::g_t {

namespace {

class Delay : public vandoContext {
public:
	explicit Delay(double seconds) : seconds_(seconds) {}
	GAME_STEP_TABLE(Delay, nullptr, s1, s1_event, final)

	void setScheduler(const std::shared_ptr<SchedulerObject> &scheduler) override
	{
		// final() clears timer_, so whether it waited is noted first. The timer must go while
		// getScheduler() still gives the clock it was made on; the new clock then counts the full
		// seconds_ from the start.
		bool waits = timer_;
		final();
		vandoContext::setScheduler(scheduler);
		if (waits)
			wait();
	}

private:
	static constexpr EmptyEvent s1_event{};
	void s1()
	{
		_nick("delay");
		wait();
	}
	void wait()
	{
		timer_ = getScheduler()->createTimer(*this, [this](double) { stop(); }, seconds_);
	}
	void final()
	{
		if (timer_)
			getScheduler()->destroyTimer(std::exchange(timer_, 0));
	}

	double seconds_;
	uint64_t timer_ = 0;
};

class SkipFrames : public vandoContext {
public:
	explicit SkipFrames(int count) : count_(count) {}
	GAME_STEP_TABLE(SkipFrames, nullptr, s1, s1_update)

private:
	void s1() { _nick("skipFrames"); }
	void s1_update()
	{
		// A count of 3 ends on the third update; 0 and 1 both end on the first.
		if (++passed_ >= count_)
			stop();
	}
	int count_, passed_ = 0;
};

class Waits : public vandoContext {
public:
	GAME_STEP_TABLE(Waits, nullptr, event)
};

class WaitMessage : public vandoContext {
public:
	WaitMessage(const char *nickName, std::string message, std::function<bool(const Value &)> filter)
		: nick_(nickName), message_(std::move(message)), filter_(std::move(filter))
	{
	}
	GAME_STEP_TABLE(WaitMessage, nullptr, s1, event)

private:
	void s1()
	{
		_nick(nick_);
		registerMsg(message_, [this](const Value &record) {
			if (filter_ && !filter_(record))
				return;
			output(record);
			stop();
		});
	}
	const char *nick_;
	std::string message_;
	std::function<bool(const Value &)> filter_;
};

// Runs a function again for as long as it is asked to while it runs, instead of inside itself.
class Rounds {
public:
	// A call from inside round() only sets again_ and returns; the outer loop then runs its own
	// round once more, however often it was asked. The function of the inner call is dropped, so
	// one Rounds must be given the same function each time.
	template <class F> void run(F round)
	{
		again_ = true;
		if (running_)
			return;
		// Resets running_ even when round() throws; otherwise no later run() would get past the
		// check.
		struct Running {
			explicit Running(bool &flag) : on(flag) { on = true; }
			~Running() { on = false; }
			bool &on;
		} running(running_);
		while (std::exchange(again_, false))
			round();
	}

private:
	bool running_ = false, again_ = false;
};

class Seq : public vandoContext {
public:
	explicit Seq(std::vector<Tab> tabs) : tabs_(std::move(tabs)) {}
	GAME_STEP_TABLE(Seq, nullptr, s1, s3)

private:
	void s1()
	{
		_nick("seq");
		start("s3");
	}
	// Runs at the start and again after each child, since join() lets the child count as s2, which
	// s3 follows. For two tabs it calls ss1, then ss2, and the third time finds position_ at 2 and
	// calls nothing.
	void s3()
	{
		rounds_.run([this] {
			if (position_ == tabs_.size())
				return;
			if (position_ == 1)
				upwardNotify(
					Value::table({{"name", "concurrentSteps_step_start"}, {"target", Value::handle(Ref<vandoContext>(this))}}),
					1);
			std::string name = "ss" + std::to_string(++position_);
			vandoContext::join({name}, "s2");
			call(name, tabs_[position_ - 1]);
		});
	}

	std::vector<Tab> tabs_;
	size_t position_ = 0;
	Rounds rounds_;
};

class Join : public vandoContext {
public:
	explicit Join(std::vector<Tab> tabs) : tabs_(std::move(tabs)) {}
	GAME_STEP_TABLE(Join, nullptr, s1)

private:
	void s1()
	{
		_nick("join");
		// The names end in a letter, so no step counts on from them: after ss_1ss would come
		// ss_1ss1, which isn't in the table.
		for (size_t i = 0; i < tabs_.size(); i++)
			call("ss_" + std::to_string(i + 1) + "ss", tabs_[i]);
	}
	std::vector<Tab> tabs_;
};

class Select : public vandoContext {
public:
	explicit Select(std::vector<Tab> tabs) : tabs_(std::move(tabs)) {}
	GAME_STEP_TABLE(Select, nullptr, s1, event)

private:
	static constexpr std::string_view prefix = "__select_sub";

	void s1()
	{
		_nick("select");
		// A tab that ends at once may stop this context during call(); the tabs after it are then
		// not started.
		for (size_t i = 0; i < tabs_.size() && !isStopped(); i++) {
			std::string name = std::string(prefix) + std::to_string(i + 1);
			registerLifeTimeListener(name, *this);
			call(name, tabs_[i]);
		}
	}
	void event(const Value &message)
	{
		std::string_view name = message["name"].text();
		if (message["eventType"].text() != "context_stop" || name.substr(0, prefix.size()) != prefix)
			return;
		// When __select_sub2 ends with the outputs a and b, this gives 2, a, b.
		ValueList outputs{Value(name.substr(prefix.size())).toWhole()};
		const Value &won = (*message["target"].as<Ref<vandoContext>>())->getOutputs();
		for (size_t i = 1; i <= std::min<size_t>(won.size(), 10); i++)
			outputs.push_back(won.at(static_cast<int64_t>(i)));
		_output(std::move(outputs));
		stop();
	}
	std::vector<Tab> tabs_;
};

class Bind : public vandoContext {
public:
	Bind(Tab tab, ValueList arguments) : tab_(std::move(tab)), arguments_(std::move(arguments)) {}
	GAME_STEP_TABLE(Bind, nullptr, s1)

private:
	void s1()
	{
		_nick("bind");
		_call("tab1", tab_, {}, arguments_);
	}
	void onSubStopped(vandoContext &sub) override
	{
		if (sub._name != "tab1") // aborted: nothing follows
			return;
		ValueList outputs;
		for (size_t i = 1; i <= std::min<size_t>(sub.getOutputs().size(), 10); i++)
			outputs.push_back(sub.getOutputs().at(static_cast<int64_t>(i)));
		_output(std::move(outputs));
	}
	Tab tab_;
	ValueList arguments_;
};

// All loops: advance() says whether there is another iteration and gives its arguments.
class Loop : public vandoContext {
public:
	using Advance = std::function<bool(ValueList &arguments)>;
	Loop(const char *nickName, const char *bodyName, Tab body, Advance advance)
		: nick_(nickName), bodyName_(bodyName), body_(std::move(body)), advance_(std::move(advance))
	{
	}
	GAME_STEP_TABLE(Loop, nullptr, s1)

private:
	void s1()
	{
		_nick(nick_);
		goOn();
	}
	// Asks advance_ once per iteration, and not at all when the loop has been stopped meanwhile,
	// so that a condition with side effects isn't called once too often.
	void goOn()
	{
		rounds_.run([this] {
			ValueList arguments;
			if (!isStopped() && advance_(arguments))
				_call(bodyName_, body_, {}, arguments);
		});
	}
	// Goes on only after a body whose first output isn't "break". If the body ends during _call(),
	// this merely marks another round, which Rounds runs once the call has returned.
	void onSubStopped(vandoContext &body) override
	{
		if (body._name == bodyName_ && body.getOutputs().at(1).text() != flowCodeBreak) // an aborted one has another name
			tm->guarded(*this, [this] { goOn(); });
	}

	const char *nick_, *bodyName_;
	Tab body_;
	Advance advance_;
	Rounds rounds_;
};

class SchedulerCtrl : public vandoContext {
public:
	explicit SchedulerCtrl(Ref<vandoContext> target) : target_(std::move(target)) {}
	GAME_STEP_TABLE(SchedulerCtrl, nullptr, s1, event, final)

private:
	// Shared by the timer, which reads it whenever it runs, and the SchedulerObject, through which
	// others pause and scale.
	struct Control : SchedulerObject::Control {
		void pause() override { paused = true; }
		void resume() override { paused = false; }
		bool isPaused() const override { return paused; }
		void setTimeScale(double scale) override { timeScale = scale; }
		std::optional<double> getTimeScale() const override { return timeScale; }
		bool paused = false;
		std::optional<double> timeScale;
	};

	// The timer is made on tm's clock and not on getScheduler(): this context sits below the
	// target, so its own clock becomes the very one that the timer has to drive.
	void s1()
	{
		auto clock = hasDirector() ? director().clock() : nullptr;
		auto scheduler = make<Scheduler>(clock);
		auto actions = make<ActionManager>(clock);
		auto control = std::make_shared<Control>();
		// the function holds the pair, which may be in use when this context ends
		frame_ = tm->getScheduler()->createTimer(*this, [scheduler, actions, control](double seconds) {
			// Time that passes while paused is dropped, not made up for later.
			if (control->paused)
				return;
			double scaled = seconds * control->timeScale.value_or(1);
			scheduler->step(scaled);
			actions->step(scaled);
		});
		target_->setScheduler(std::make_shared<SchedulerObject>(scheduler, actions, control));
	}
	void final()
	{
		tm->getScheduler()->destroyTimer(frame_);
		// The target may have ended first, and then there is nothing to give a clock back to.
		if (!target_->hasEnded())
			target_->setScheduler(tm->getScheduler());
	}

	Ref<vandoContext> target_;
	uint64_t frame_ = 0;
};

} // namespace

Tab delay()
{
	return Tab{{"s1", [] {}}};
}
Tab delay(double seconds)
{
	return Tab::of<Delay>(seconds);
}
Tab skipFrames(int count)
{
	return Tab::of<SkipFrames>(count);
}
Tab tabError()
{
	return Tab::of<Waits>();
}
TabOf<Value> waitMessage(std::string name)
{
	return Tab::of<WaitMessage>("waitMessage", std::move(name), std::function<bool(const Value &)>());
}
TabOf<Value> waitMessageWithFilter(std::string name, std::function<bool(const Value &)> filter)
{
	return Tab::of<WaitMessage>("waitMessageWithFilter", std::move(name), std::move(filter));
}
Tab seqWithArray(std::vector<Tab> tabs)
{
	return Tab::of<Seq>(std::move(tabs));
}
Tab joinWithArray(std::vector<Tab> tabs)
{
	return Tab::of<Join>(std::move(tabs));
}
TabOf<int> selectWithArray(std::vector<Tab> tabs)
{
	return Tab::of<Select>(std::move(tabs));
}
Tab bindWithArray(Tab tab, ValueList arguments)
{
	return Tab::of<Bind>(std::move(tab), std::move(arguments));
}
Tab schedulerCtrl(vandoContext &target)
{
	return Tab::of<SchedulerCtrl>(Ref<vandoContext>(&target));
}

Tab tabWhile(std::function<bool()> condition, Tab body)
{
	return Tab::of<Loop>("while", "s2", std::move(body), [condition = std::move(condition)](ValueList &) { return condition(); });
}

Tab tabDoWhile(Tab body, std::function<bool()> condition)
{
	// The first round is let through without asking the condition.
	return Tab::of<Loop>("doWhile", "s2", std::move(body), [condition = std::move(condition), first = true](ValueList &) mutable {
		return std::exchange(first, false) || condition();
	});
}

Tab tabForIndex(int64_t beginIndex, int64_t endIndex, Tab body)
{
	// From 1 to 3 gives 1, 2 and 3; then index is 4 and the loop ends. A begin after the end gives
	// no round.
	return Tab::of<Loop>("forNum", "s3", std::move(body), [index = beginIndex, endIndex](ValueList &arguments) mutable {
		arguments = {index};
		return index++ <= endIndex;
	});
}

Tab tabForIpairs(Value list, Tab body)
{
	return Tab::of<Loop>("forIpairs", "s3", std::move(body),
						 [list = std::move(list), position = 0](ValueList &arguments) mutable {
							 position++;
							 arguments = {position, list.at(position)};
							 return position <= static_cast<int>(list.size());
						 });
}

Tab tabForPairs(Value table, Tab body)
{
	// The keys are listed when the Tab is made, which fixes the rounds and their order; each value
	// is looked up only when its turn comes.
	ValueList keys;
	for (auto entry : table.entries())
		keys.push_back(entry.key);
	return Tab::of<Loop>("forPairs", "s4", std::move(body),
						 [table = std::move(table), keys = std::move(keys), i = size_t(0)](ValueList &arguments) mutable {
							 if (i == keys.size())
								 return false;
							 arguments = {keys[i], table[keys[i]]};
							 i++;
							 return true;
						 });
}

} // namespace game::g_t
