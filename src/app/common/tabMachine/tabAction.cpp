/*
 * Lets flows wait for actions, timelines and skeleton animations, and changes values, texts and
 * nodes over time. The waits hang a callback on the object that stops the context, and an empty
 * event keeps the context there until it comes. The others add up the seconds of each update:
 * Tween, PrintText and SplineMover run through once, while TimeLine turns its text into keyframes
 * and goes round s1, s2 and s3 for each of them. Curves bend the rate of progress, and an empty
 * one means linear.
 */
#include "app/common/tabMachine/tabAction.h"

#include "engine/layout/Timeline.h"
#include "engine/media/Skeleton.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"

#include <charconv>
#include <numbers>
#include <stdexcept>

namespace game::g_t {

// ---- waits

Tab waitForLastFrame(Ref<Timeline> timeline)
{
	return Tab{{"s1",
				[timeline](Context &c) {
					c._nick("waitForLastFrame");
					timeline->setLastFrameCallback(c, [&c] { c.stop(); });
				}},
			   {"event", empty_event}};
}

// Ends by whichever comes first: the callback after the action, or a delay of the same length,
// after which s3 stops the context even if the node never finishes the action. With notAutoStop,
// or an action of no duration, only the callback ends it.
Tab waitForAct(Ref<Node> node, Ref<Action> action, bool notAutoStop)
{
	return Tab{{"s1",
				[=](Context &c) {
					c._nick("waitForAct");
					// A Ref, because the action may still hold the callback after the context has
					// ended.
					Ref<vandoContext> self(&c);
					node->run(sequence({action, call([self] { self->stop(); })}), action->getTag());
					if (!notAutoStop && action->duration() > 0)
						c.call("s2", delay(action->duration()));
				}},
			   {"s3", [](Context &c) { c.stop(); }},
			   {"event", empty_event}};
}

Tab playSpineAnimation(Ref<Skeleton> skeleton, std::string animation)
{
	return Tab{{"s1",
				[=](Context &c) {
					// Set before the animation starts. It can hear of other animations too, so the
					// name is compared.
					skeleton->setHandler(Skeleton::EventKind::complete, c, [=, &c](auto &event) {
						if (event.animation == animation)
							c.stop();
					});
					skeleton->setAnimation(0, animation, false);
				}},
			   {"event", empty_event}};
}

Tab waitSpineEvent(Ref<Skeleton> skeleton, std::string event)
{
	return Tab{{"s1",
				[=](Context &c) {
					skeleton->setHandler(Skeleton::EventKind::event, c, [=, &c](auto &told) {
						if (told.event == event)
							c.stop();
					});
				}},
			   {"event", empty_event}};
}

// ---- values over time

Curve curve(std::string_view name)
{
	if (name == "defaultLine")
		return [](double k) { return k; };
	// At 0 this gives 2^-10, about 0.001, and at 1 exactly 1. It must stay ahead of the families,
	// where expo and EaseIn would match the same name.
	if (name == "expoEaseIn")
		return [](double k) { return std::pow(2, 10 * (k - 1)); }; // already under way at 0
	constexpr std::pair<std::string_view, const char *> families[] = {{"circle", "Circ"}, {"quad", "Quad"}, {"cubic", "Cubic"},
																	  {"sine", "Sine"},   {"expo", "Expo"}, {"quint", "Quint"}};
	constexpr std::pair<std::string_view, const char *> forms[] = {{"EaseIn", "in"}, {"EaseOut", "out"}, {"EaseInOut", "inOut"}};
	// quadEaseInOut is family quad and form EaseInOut, which asks Easing for inOutQuad. A name
	// that fits nothing gives an empty curve.
	for (auto [family, equation] : families)
		for (auto [form, start] : forms)
			if (name.starts_with(family) && name.substr(family.size()) == form)
				return Easing::named(std::string(start) + equation);
	return {};
}

// The rate isn't limited here, so the caller has to stop at the duration; a duration of 0 or less
// counts as finished. From 10 to 20 without a curve, 0.5 s into 2 s, the rate is 0.25 and the
// value 12.5.
double tweenValue(double from, double to, double elapsed, double duration, const Curve &curve)
{
	double rate = duration > 0 ? elapsed / duration : 1;
	return curve ? from + (to - from) * curve(rate) : from * (1 - rate) + to * rate;
}

namespace {

class Tween : public vandoContext {
public:
	Tween(std::function<void(double)> setter, double from, double to, double duration, Curve curve)
		: setter_(std::move(setter)), from_(from), to_(to), duration_(duration), curve_(std::move(curve))
	{
	}
	GAME_STEP_TABLE(Tween, nullptr, s1, s1_update, s2)

private:
	void s1()
	{
		_nick("tween");
		setter_(from_);
	}
	void s1_update(double seconds)
	{
		elapsed_ += seconds;
		// Ends only the step s1, so that s2 follows and sets to_ itself. With a duration of 1 and
		// frames of 0.4, the setter gets the values for 0.4 and 0.8, then to_.
		if (elapsed_ > duration_)
			stop("s1");
		else
			setter_(tweenValue(from_, to_, elapsed_, duration_, curve_));
	}
	void s2() { setter_(to_); }

	std::function<void(double)> setter_;
	double from_, to_, duration_, elapsed_ = 0;
	Curve curve_;
};

class PrintText : public vandoContext {
public:
	PrintText(Ref<Label> label, const std::string &text, double interval)
		: label_(std::move(label)), text_(toCharacters(text)), interval_(interval)
	{
	}
	GAME_STEP_TABLE(PrintText, nullptr, s1, s1_update)

private:
	// shown_ stays 0 here, so the first interval shows one character once more. For abc the text
	// is a, a, ab, abc after 0, 1, 2 and 3 intervals, and the end comes with the 4th.
	void s1()
	{
		if (text_.size() > 1)
			show(1);
	}
	void s1_update(double seconds)
	{
		elapsed_ += seconds;
		if (elapsed_ < interval_)
			return;
		elapsed_ -= interval_;
		if (++shown_ <= text_.size())
			show(shown_);
		else
			stop();
	}
	void show(size_t count)
	{
		if (label_)
			label_->setString(toUtf8(std::u32string_view(text_).substr(0, count)));
	}

	Ref<Label> label_;
	std::u32string text_;
	double interval_, elapsed_ = 0;
	size_t shown_ = 0;
};

// ---- keyframes in a line

struct Keyframe {
	double t = 0, time = 0;                              // reached at; after the one before
	std::vector<std::pair<std::string, double>> targets; // with the + of those that add
	Curve curve;
	std::string event;

	const double *find(std::string_view key) const
	{
		for (auto &[name, value] : targets)
			if (name == key)
				return &value;
		return nullptr;
	}
};

// What a keyframe may change, in the order in which it does.
struct Attribute {
	std::string_view key;
	double (*get)(const Node &);
	void (*set)(Node &, double);
};
constexpr double radian = 180 / 3.1415; // as the timelines were drawn
// TimeLine matches from_ to this by index. Later entries overrule earlier ones: r and d both set
// the rotation, so d wins in a keyframe that has both.
constexpr Attribute attributes[] = {
	{"x", [](const Node &n) { return n.getPositionX(); }, [](Node &n, double v) { n.setPositionX(v); }},
	{"y", [](const Node &n) { return n.getPositionY(); }, [](Node &n, double v) { n.setPositionY(v); }},
	{"s", [](const Node &n) { return n.getScale(); }, [](Node &n, double v) { n.setScale(v); }},
	{"r", [](const Node &n) { return n.getRotation(); }, [](Node &n, double v) { n.setRotation(v); }},
	{"a", [](const Node &n) { return n.getOpacity(); }, [](Node &n, double v) { n.setOpacity(v); }},
	{"d", [](const Node &n) { return n.getRotation() / radian; }, [](Node &n, double v) { n.setRotation(v * radian); }},
	{"sx", [](const Node &n) { return n.getScaleX(); }, [](Node &n, double v) { n.setScaleX(v); }},
	{"sy", [](const Node &n) { return n.getScaleY(); }, [](Node &n, double v) { n.setScaleY(v); }},
};

// Empty pieces are left out, so a|b| and a||b both give a and b.
template <class F> void split(std::string_view text, char separator, F piece)
{
	while (!text.empty()) {
		size_t end = std::min(text.find(separator), text.size());
		if (end > 0)
			piece(text.substr(0, end));
		text.remove_prefix(std::min(end + 1, text.size()));
	}
}

// From t=0.5,x=100|t=2,+x=20 come two keyframes, with a time of 0.5 and 1.5. A target whose value
// isn't a number is dropped silently, while a pair without = or a keyframe without a readable t
// throws.
std::vector<Keyframe> parseTimeLineData(std::string_view text)
{
	std::vector<Keyframe> frames;
	split(text, '|', [&](std::string_view segment) {
		Keyframe frame;
		bool hasTime = false;
		split(segment, ',', [&](std::string_view pair) {
			size_t equals = pair.find('=');
			if (equals == pair.npos)
				throw std::runtime_error("timeLine: no value in " + std::string(pair));
			std::string_view key = pair.substr(0, equals), value = pair.substr(equals + 1);
			// from_chars takes no leading space or plus. The plus that marks an added value
			// belongs to the key, as in +x.
			std::string_view digits = value.substr(std::min(value.size(), value.find_first_not_of(" +")));
			double number = 0;
			auto [end, problem] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
			bool isNumber = problem == std::errc() && digits.find_first_not_of(' ', size_t(end - digits.data())) == digits.npos;
			if (key == "curve")
				frame.curve = curve(value);
			else if (key == "e")
				frame.event = value;
			else if (key == "t")
				frame.t = number, hasTime = isNumber;
			else if (isNumber)
				frame.targets.emplace_back(key, number);
		});
		if (!hasTime)
			throw std::runtime_error("timeLine: no time in " + std::string(segment));
		frame.time = frame.t - (frames.empty() ? 0 : frames.back().t);
		frames.push_back(std::move(frame));
	});
	return frames;
}

class TimeLine : public vandoContext {
public:
	TimeLine(Ref<Node> node, std::string text, std::vector<std::pair<std::string, Tab>> events)
		: node_(std::move(node)), text_(std::move(text)), events_(std::move(events))
	{
	}
	GAME_STEP_TABLE(TimeLine, nullptr, s1, s2, s2_update, s3)

private:
	void s1()
	{
		_nick("timeLine");
		if (!isParsed_) {
			// frames_ is filled only once everything has been checked, so after a throw it is
			// still empty, which s2 takes as the sign to stop.
			auto frames = parseTimeLineData(text_);
			for (const Keyframe &frame : frames)
				if (!frame.event.empty() && events_.empty())
					throw std::runtime_error("timeLine: no events are given, for e=" + frame.event);
			frames_ = std::move(frames);
		}
		isParsed_ = true;
		if (next_ == frames_.size())
			stop();
	}
	void s2() // the values that it goes from
	{
		if (next_ == frames_.size()) { // the text couldn't be read, which has been told
			stop();
			return;
		}
		frame_ = &frames_[next_++];
		from_.clear();
		// Read anew for every keyframe, so each starts from where the node is by then, even if
		// something else has moved it.
		for (auto &attribute : attributes)
			from_.push_back(attribute.get(*node_));
		color_ = node_->getColor();
	}
	void s2_update(double seconds)
	{
		clock_ += seconds;
		// clock_ counts from the start of the whole line. For a keyframe at 2 with a time of 1.5,
		// a clock of 1.25 leaves 0.75 and gives a rate of 0.5. Past its t the rate stays 1, and a
		// time of 0 or less jumps there at once.
		double rate = frame_->time <= 0 ? 1 : (frame_->time - std::max(frame_->t - clock_, 0.0)) / frame_->time;
		show(frame_->curve ? frame_->curve(rate) : rate);
		if (clock_ < frame_->t)
			return;
		// Comes before stop(), which may lead on to the next keyframe and change frame_.
		if (!frame_->event.empty())
			fire(frame_->event);
		stop("s2");
	}
	void s3() { start("s1"); }

	void show(double rate)
	{
		for (size_t i = 0; i < std::size(attributes); i++) {
			// A plain key wins over its + form. From 100 at a rate of 0.5, x=50 gives 75 and +x=50
			// gives 125.
			if (const double *target = frame_->find(attributes[i].key))
				attributes[i].set(*node_, from_[i] + (*target - from_[i]) * rate);
			else if (const double *offset = frame_->find("+" + std::string(attributes[i].key)))
				attributes[i].set(*node_, from_[i] + *offset * rate);
		}
		const double *r = frame_->find("cr"), *g = frame_->find("cg"), *b = frame_->find("cb");
		// A target may be any number, so the value is brought into 0 to 255 before the cast.
		auto part = [&](uint8_t from, double to) {
			return static_cast<uint8_t>(std::lround(std::clamp(from + (to - from) * rate, 0.0, 255.0)));
		};
		if (r && g && b)
			node_->setColor({part(color_.r, *r), part(color_.g, *g), part(color_.b, *b), color_.a});
	}
	void fire(const std::string &name)
	{
		// The first tab of that name is called; a name that isn't among the events is passed over.
		for (auto &[known, tab] : events_)
			if (known == name) {
				call("e", tab);
				return;
			}
	}

	Ref<Node> node_;
	std::string text_;
	std::vector<std::pair<std::string, Tab>> events_;
	std::vector<Keyframe> frames_;
	const Keyframe *frame_ = nullptr;
	std::vector<double> from_;
	Color color_;
	size_t next_ = 0;
	double clock_ = 0;
	bool isParsed_ = false;
};

} // namespace

Tab tween(std::function<void(double)> setter, double from, double to, double duration, Curve curve)
{
	return Tab::of<Tween>(std::move(setter), from, to, duration, std::move(curve));
}

Tab tweenPos(std::function<void(Point)> setter, Point from, Point to, double duration, Curve curve)
{
	// Tweens the share from 0 to 1 and mixes the points by it, so one curve serves both axes.
	return tween([=, setter = std::move(setter)](double rate) { setter(from * (1 - rate) + to * rate); }, 0, 1, duration,
				 std::move(curve));
}

Tab printText(Ref<Label> label, std::string text, double interval)
{
	return Tab::of<PrintText>(std::move(label), std::move(text), interval);
}

Tab timeLine(Ref<Node> node, std::string keyframes, std::vector<std::pair<std::string, Tab>> events)
{
	return Tab::of<TimeLine>(std::move(node), std::move(keyframes), std::move(events));
}

// ---- a smooth path

SplineMover::SplineMover(Ref<Node> node, double duration, std::vector<Point> points, bool needAutoRotation)
	: node_(std::move(node)), duration_(duration), points_(std::move(points)), turns_(needAutoRotation)
{
}

void SplineMover::s1()
{
	_nick("catmullRom");
	position_ = node_ ? node_->getPosition() : points_.front();
}

// Positions count from 1. Those before the first point or after the last give that point, so the
// ends of the path have neighbours too.
Point SplineMover::_getControlPointAtIndex(int position) const
{
	return points_[static_cast<size_t>(std::clamp(position, 1, static_cast<int>(points_.size()))) - 1];
}

void SplineMover::update(double seconds)
{
	elapsed_ += seconds;
	int count = static_cast<int>(points_.size());
	double time = elapsed_ / duration_, share = 1.0 / (count - 1), u = 1;
	int p = count;
	// p becomes the point that the current stretch starts from, and u the way along it: with three
	// points and a time of 0.75, share is 0.5, p is 2 and u is 0.5. From the end on, p = count and
	// u = 1 give the last point exactly.
	if (time < 1) {
		p = static_cast<int>(time / share);
		u = (time - share * p) / share;
		p++;
	}
	Point p0 = _getControlPointAtIndex(p - 1), p1 = _getControlPointAtIndex(p), p2 = _getControlPointAtIndex(p + 1),
		  p3 = _getControlPointAtIndex(p + 2);
	constexpr double s = 0.25;
	double u2 = u * u, u3 = u2 * u;
	position_ = p0 * (s * (-u3 + 2 * u2 - u)) + p1 * (s * (-u3 + u2) + 2 * u3 - 3 * u2 + 1) +
				p2 * (s * (u3 - 2 * u2 + u) - 2 * u3 + 3 * u2) + p3 * (s * (u3 - u2));
	if (node_)
		node_->setPosition(position_);
	// At the end p1, p2 and p3 are the same point, which would make the direction zero and turn
	// the node to 0.
	if (turns_ && time < 1) {
		// The derivative of the position above by u, so a change to one formula needs the same
		// change in the other.
		direction_ = p0 * (s * (-3 * u2 + 4 * u - 1)) + p1 * (s * (-3 * u2 + 2 * u) + 6 * u2 - 6 * u) +
					 p2 * (s * (3 * u2 - 4 * u + 1) - 6 * u2 + 6 * u) + p3 * (s * (3 * u2 - 2 * u));
		if (node_)
			node_->setRotation(-std::atan2(direction_.y, direction_.x) * 180 / std::numbers::pi);
	}
	if (time >= 1)
		stop();
}

Tab catmullRom(Ref<Node> node, double duration, std::vector<Point> points, bool needAutoRotation)
{
	// update() divides by the number of points less one and by the duration, so both are checked
	// before the Tab is made.
	if (points.size() < 2)
		throw std::invalid_argument("point num must greater than 1");
	if (duration <= 0)
		throw std::invalid_argument("duration must greater than zero!");
	return Tab::of<SplineMover>(std::move(node), duration, std::move(points), needAutoRotation);
}

} // namespace game::g_t
