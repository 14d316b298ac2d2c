/*
 * Builds the actions that change nodes over time. Moving, scaling, turning and colouring rest on
 * Change: its begin function looks at the node when the action starts and returns a Progress,
 * which then gets fractions of the way. Compound actions hold others and pass time on to them.
 * advance() returns the time left over, or -1 while the action still runs, so a sequence can give
 * the rest of a step to its next part. start() has to come before advance(), and starting again
 * begins anew.
 */
#include "engine/node/Actions.h"

#include "engine/node/Director.h"

namespace engine {

namespace {

constexpr double rounding = 1e-9; // ten steps of 0.1 make 1

Point lerp(Point a, Point b, double f)
{
	return {engine::lerp(a.x, b.x, f), engine::lerp(a.y, b.y, f)};
}
Vec3 lerp(Vec3 a, Vec3 b, double f)
{
	return {engine::lerp(a.x, b.x, f), engine::lerp(a.y, b.y, f), engine::lerp(a.z, b.z, f)};
}

class Change : public Action {
public:
	Change(double seconds, std::function<Progress(Node &)> begin) : seconds_(std::max(0.0, seconds)), begin_(std::move(begin)) {}
	double duration() const override { return seconds_; }
	Ref<Action> copy() const override { return make<Change>(seconds_, begin_); }
	void start(Node &node) override
	{
		Action::start(node);
		elapsed_ = 0;
		// Asked anew at every start, so a repeated change sets out from where the node is by then.
		show_ = begin_(node);
		// A change without duration shows its end at once, and advance() then gives back all of
		// its time.
		show_(seconds_ > 0 ? 0 : 1);
	}
	double advance(double seconds) override
	{
		if (seconds_ <= 0)
			return seconds;
		elapsed_ += seconds;
		bool there = elapsed_ + rounding >= seconds_;
		// The last call gets exactly 1, by which many of the functions below set the target itself
		// instead of a rounded sum.
		show_(there ? 1 : elapsed_ / seconds_);
		// With a duration of 1, 0.9 elapsed and a step of 0.3, about 0.2 is left for whatever
		// comes next.
		return there ? std::max(0.0, elapsed_ - seconds_) : -1;
	}
	void show(double fraction) { show_(fraction); } // by what eases it

private:
	double seconds_, elapsed_ = 0;
	std::function<Progress(Node &)> begin_;
	Progress show_;
};

class Delay : public Action {
public:
	explicit Delay(double seconds) : seconds_(std::max(0.0, seconds)) {}
	double duration() const override { return seconds_; }
	Ref<Action> copy() const override { return make<Delay>(seconds_); }
	void start(Node &node) override
	{
		Action::start(node);
		elapsed_ = 0;
		auto clock = director().clock();
		born_ = clock->running ? clock->number : 0;
	}
	double advance(double seconds) override
	{
		// A delay of 0 that began within a running frame still lasts until a later one.
		if (seconds_ <= 0) {
			auto clock = director().clock();
			return clock->running && born_ == clock->number ? -1 : seconds;
		}
		elapsed_ += seconds;
		return elapsed_ + rounding >= seconds_ ? std::max(0.0, elapsed_ - seconds_) : -1;
	}

private:
	double seconds_, elapsed_ = 0;
	uint64_t born_ = 0;
};

class Call : public Action {
public:
	explicit Call(std::function<void()> callback) : callback_(std::move(callback)) {}
	Ref<Action> copy() const override { return make<Call>(callback_); }
	double advance(double seconds) override
	{
		auto callback = callback_; // it may stop this action
		if (callback)
			callback();
		return seconds;
	}

private:
	std::function<void()> callback_;
};

class RemoveSelf : public Action {
public:
	Ref<Action> copy() const override { return make<RemoveSelf>(); }
	double advance(double seconds) override
	{
		node().removeFromParent();
		return seconds;
	}
};

// Actions made of others. What runs inside may stop this one, remove the node or pause it: then it goes no further.
class Compound : public Action {
public:
	explicit Compound(std::vector<Ref<Action>> parts) : parts_(std::move(parts)) {}

protected:
	// The parts end with the whole, so a part must not be shared with another compound.
	void onDispose() override
	{
		for (auto &part : parts_)
			part->dispose();
	}
	// An action serves one node, so a copy needs parts of its own.
	std::vector<Ref<Action>> copies() const
	{
		std::vector<Ref<Action>> all;
		for (auto &part : parts_)
			all.push_back(part->copy());
		return all;
	}
	// alive() is asked first: an action that has ended must not look at its node any more.
	bool goesOn() const { return alive() && node().isRunning() && !node().isPaused(); }

	std::vector<Ref<Action>> parts_;
};

class Sequence : public Compound {
public:
	using Compound::Compound;
	Ref<Action> copy() const override { return make<Sequence>(copies()); }
	double duration() const override
	{
		double sum = 0;
		for (auto &part : parts_)
			sum += part->duration();
		return sum;
	}
	void start(Node &node) override
	{
		Action::start(node);
		current_ = 0;
		started_ = !parts_.empty();
		// Only the first part starts along with the sequence. The others start in advance(), when
		// the parts before them have left the node in its new state.
		if (started_)
			parts_[0]->start(node);
	}
	double advance(double seconds) override
	{
		// Parts of 1 and 2 seconds with a step of 1.5: the first gives back 0.5, the second starts
		// and uses that up, and -1 tells that it still runs.
		while (current_ < parts_.size()) {
			if (!std::exchange(started_, true))
				parts_[current_]->start(node());
			seconds = parts_[current_]->advance(seconds);
			if (seconds < 0)
				return -1;
			current_++;
			started_ = false;
			// The next part isn't started on a node that is paused or gone. started_ stays false,
			// so it starts at the next advance(), and the time left over is dropped.
			if (current_ < parts_.size() && !goesOn())
				return -1;
		}
		return seconds;
	}

private:
	size_t current_ = 0;
	bool started_ = false;
};

class Together : public Compound {
public:
	using Compound::Compound;
	Ref<Action> copy() const override { return make<Together>(copies()); }
	double duration() const override
	{
		double longest = 0;
		for (auto &part : parts_)
			longest = std::max(longest, part->duration());
		return longest;
	}
	void start(Node &node) override
	{
		Action::start(node);
		done_.assign(parts_.size(), false);
		for (auto &part : parts_)
			part->start(node);
	}
	double advance(double seconds) override
	{
		double left = seconds;
		bool all = true;
		for (size_t i = 0; i < parts_.size(); i++) {
			// A part that ended in an earlier step must not be advanced again.
			if (done_[i])
				continue;
			double rest = parts_[i]->advance(seconds);
			done_[i] = rest >= 0;
			all &= done_[i];
			// The part that ends last decides what is left: parts of 1 and 2 seconds with a step
			// of 2.5 give back 1.5 and 0.5, so 0.5 remains.
			left = std::min(left, rest);
			if (!alive())
				return -1;
		}
		return all ? left : -1;
	}

private:
	std::vector<bool> done_;
};

class Repeat : public Compound {
public:
	Repeat(int times, Ref<Action> action) : Compound({std::move(action)}), times_(times) {} // below 0: for ever
	Ref<Action> copy() const override { return make<Repeat>(times_, parts_[0]->copy()); }
	// An endless action tells 0, which makes Eased pass the time through unbent.
	double duration() const override { return times_ < 0 ? 0 : times_ * parts_[0]->duration(); }
	void start(Node &node) override
	{
		Action::start(node);
		done_ = 0;
		fresh_ = false;
		// With 0 times the action inside is never started, and advance() gives back the whole
		// step.
		if (times_ != 0)
			parts_[0]->start(node);
	}
	double advance(double seconds) override
	{
		while (times_ < 0 || done_ < times_) {
			if (std::exchange(fresh_, false))
				parts_[0]->start(node());
			double left = parts_[0]->advance(seconds);
			if (left < 0)
				return -1;
			if (++done_ == times_)
				return left;
			// Keeps the counter from growing without end; it never equals the -1 of an endless
			// action.
			if (times_ < 0)
				done_ = 0;
			// The restart is put off to the next round of the loop, so a node that is paused or
			// gone isn't set back to the beginning.
			fresh_ = true;
			if (!goesOn())
				return -1;
			// Without this an endless action of no duration would never leave the loop. It gets
			// one pass a step instead.
			if (times_ < 0 && left >= seconds) // it took no time
				return -1;
			seconds = left;
		}
		return seconds;
	}

private:
	int times_, done_ = 0;
	bool fresh_ = false; // the next pass has not begun
};

// Bends the time of one change; of anything else as far as time can't run backwards.
class Eased : public Compound {
public:
	// change_ stays null when the action is of another kind. It points to the part that parts_
	// holds.
	Eased(Ref<Action> action, Easing easing)
		: Compound({std::move(action)}), easing_(easing), change_(dynamic_cast<Change *>(parts_[0].get()))
	{
	}
	Ref<Action> copy() const override { return make<Eased>(parts_[0]->copy(), easing_); }
	double duration() const override { return parts_[0]->duration(); }
	void start(Node &node) override
	{
		Action::start(node);
		elapsed_ = passed_ = 0;
		parts_[0]->start(node);
	}
	double advance(double seconds) override
	{
		double total = duration();
		// There is no total to bend for instant and endless actions.
		if (total <= 0)
			return parts_[0]->advance(seconds);
		elapsed_ += seconds;
		bool there = elapsed_ + rounding >= total;
		if (change_) {
			// A change can be shown at any fraction, so an easing may run beyond 1 or back again.
			change_->show(there ? 1 : easing_(elapsed_ / total));
		} else {
			// Other actions can only go forwards, so the eased time is kept between 0 and total,
			// and they get what exceeds passed_. With a total of 2 and easings of 0.25 and then
			// 0.4, they advance by 0.5 and then by 0.3.
			double now = there ? total : clamp(easing_(elapsed_ / total), 0, 1) * total;
			// The last step comes even if no time is left to give. The small extra makes up for
			// the rounding of the many differences, so that the part inside reaches its end.
			if (now > passed_ || there)
				parts_[0]->advance(now - passed_ + (there ? rounding : 0));
			passed_ = std::max(passed_, now);
		}
		return there ? std::max(0.0, elapsed_ - total) : -1;
	}

private:
	Easing easing_;
	Change *change_;
	double elapsed_ = 0, passed_ = 0;
};

// Moves by differences, so that several add up.
struct Slide {
	Node &node;
	Point gone;
	void to(Point distance)
	{
		// With 10 already gone and 25 asked for, the node moves by 15, and whatever else has moved
		// it meanwhile is kept.
		node.setPosition(node.getPosition() + distance - gone);
		gone = distance;
	}
};

// part runs from 0 to 1 within each jump, and 4 * part * (1 - part) is 1 at its middle. With two
// jumps f = 0.25 gives part 0.5, the full height on top of a quarter of the way.
Point arc(Point distance, double height, int jumps, double f)
{
	double part = std::fmod(f * jumps, 1.0);
	return {distance.x * f, distance.y * f + height * 4 * part * (1 - part)};
}

// The work is done in begin, thus at start() and not in advance(). Inside a sequence that is when
// its turn comes, and a repeat does it again at each pass.
Ref<Action> instant(std::function<void(Node &)> act)
{
	return change(0, [act = std::move(act)](Node &node) {
		act(node);
		return [](double) {};
	});
}

} // namespace

Ref<Action> change(double seconds, std::function<Progress(Node &)> begin)
{
	return make<Change>(seconds, std::move(begin));
}

Ref<Action> moveTo(double seconds, Point position)
{
	return change(seconds, [position](Node &node) {
		return [&node, from = node.getPosition(), position](double f) {
			node.setPosition(f == 1 ? position : lerp(from, position, f));
		};
	});
}

Ref<Action> moveBy(double seconds, Point distance)
{
	return change(seconds, [distance](Node &node) {
		// The Slide is made at each start with nothing gone yet, and is mutable because it
		// remembers the way between calls.
		return [slide = Slide{node, {}}, distance](double f) mutable { slide.to(distance * f); };
	});
}

// The control points are positions like the end, not distances from the start. At f = 0.5 the four
// points weigh 0.125, 0.375, 0.375 and 0.125.
Ref<Action> bezierTo(double seconds, Point control1, Point control2, Point end)
{
	return change(seconds, [=](Node &node) {
		return [&node, from = node.getPosition(), control1, control2, end](double f) {
			double g = 1 - f;
			node.setPosition(
				f == 1 ? end : from * (g * g * g) + control1 * (3 * f * g * g) + control2 * (3 * f * f * g) + end * (f * f * f));
		};
	});
}

Ref<Action> jumpTo(double seconds, Point position, double height, int jumps)
{
	return change(seconds, [=](Node &node) {
		return [&node, from = node.getPosition(), position, height, jumps](double f) {
			// Sets the position outright from the remembered start, so other moves in the meantime
			// are overwritten; jumpBy() adds to them.
			node.setPosition(f == 1 ? position : from + arc(position - from, height, jumps, f));
		};
	});
}

Ref<Action> jumpBy(double seconds, Point distance, double height, int jumps)
{
	return change(seconds, [=](Node &node) {
		return [slide = Slide{node, {}}, distance, height, jumps](double f) mutable {
			slide.to(f == 1 ? distance : arc(distance, height, jumps, f));
		};
	});
}

Ref<Action> scaleTo(double seconds, double scale)
{
	return scaleTo(seconds, scale, scale);
}

Ref<Action> scaleTo(double seconds, double x, double y)
{
	return change(seconds, [x, y](Node &node) {
		return [&node, fromX = node.getScaleX(), fromY = node.getScaleY(), x, y](double f) {
			node.setScale(f == 1 ? x : engine::lerp(fromX, x, f), f == 1 ? y : engine::lerp(fromY, y, f));
		};
	});
}

Ref<Action> rotateTo(double seconds, double degrees)
{
	return change(seconds, [degrees](Node &node) {
		return [&node, from = node.getRotation(), degrees](double f) {
			node.setRotation(f == 1 ? degrees : engine::lerp(from, degrees, f));
		};
	});
}

Ref<Action> rotateBy(double seconds, double degrees)
{
	return change(seconds, [degrees](Node &node) {
		// Counts from the angle at the start, so a turn by something else meanwhile is
		// overwritten.
		return [&node, from = node.getRotation(), degrees](double f) { node.setRotation(from + degrees * f); };
	});
}

Ref<Action> rotateTo(double seconds, Vec3 degrees)
{
	return change(seconds, [degrees](Node &node) {
		return [&node, from = node.getRotation3D(), degrees](double f) {
			node.setRotation3D(f == 1 ? degrees : lerp(from, degrees, f));
		};
	});
}

Ref<Action> rotateBy(double seconds, Vec3 degrees)
{
	return change(seconds, [degrees](Node &node) {
		return [&node, from = node.getRotation3D(), degrees](double f) {
			node.setRotation3D({from.x + degrees.x * f, from.y + degrees.y * f, from.z + degrees.z * f});
		};
	});
}

Ref<Action> fadeIn(double seconds)
{
	return fadeTo(seconds, 255);
}
Ref<Action> fadeOut(double seconds)
{
	return fadeTo(seconds, 0);
}

Ref<Action> fadeTo(double seconds, double opacity)
{
	return change(seconds, [opacity](Node &node) {
		return [&node, from = node.getOpacity(), opacity](double f) {
			// An easing may lead beyond the target, so the values on the way are held within 0 to
			// 255.
			node.setOpacity(f == 1 ? opacity : clamp(engine::lerp(from, opacity, f), 0, 255));
		};
	});
}

Ref<Action> tintTo(double seconds, Color color)
{
	return change(seconds, [color](Node &node) {
		return [&node, from = node.getColor(), color](double f) {
			auto mix = [f](uint8_t a, uint8_t b) {
				// Held within range before the cast, since 260 would otherwise wrap around to 4.
				return static_cast<uint8_t>(std::lround(clamp(engine::lerp(a, b, f), 0, 255)));
			};
			// The alpha of the start is kept, whatever the given color says.
			node.setColor({mix(from.r, color.r), mix(from.g, color.g), mix(from.b, color.b), from.a});
		};
	});
}

Ref<Action> place(Point position)
{
	return instant([position](Node &node) { node.setPosition(position); });
}
Ref<Action> show()
{
	return instant([](Node &node) { node.setVisible(true); });
}
Ref<Action> hide()
{
	return instant([](Node &node) { node.setVisible(false); });
}
Ref<Action> delay(double seconds)
{
	return make<Delay>(seconds);
}
Ref<Action> call(std::function<void()> callback)
{
	return make<Call>(std::move(callback));
}
Ref<Action> removeSelf()
{
	return make<RemoveSelf>();
}

Ref<Action> sequence(std::vector<Ref<Action>> actions)
{
	return make<Sequence>(std::move(actions));
}
Ref<Action> together(std::vector<Ref<Action>> actions)
{
	return make<Together>(std::move(actions));
}
Ref<Action> repeat(int times, Ref<Action> action)
{
	// Below 0 means endless to Repeat, so a negative count is raised to 0 and does nothing.
	return make<Repeat>(std::max(0, times), std::move(action));
}
Ref<Action> forever(Ref<Action> action)
{
	return make<Repeat>(-1, std::move(action));
}
Ref<Action> eased(Ref<Action> action, Easing easing)
{
	return make<Eased>(std::move(action), easing);
}
Ref<Action> eased(Ref<Action> action, std::string_view easing, double rate)
{
	return eased(std::move(action), Easing::named(easing, rate));
}

} // namespace engine
