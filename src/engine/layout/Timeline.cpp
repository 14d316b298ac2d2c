/*
 * Plays clips on a tree of nodes and keeps the clips of a layout by name. start() finds a node for
 * each track, show() applies all tracks at the current frame, and advance() turns seconds into
 * frames and goes through moveTo(), which stops at each event on the way. Movements are laid over
 * a Rest view on the node, which remembers its state without the clip. Callbacks may restart,
 * pause or end the timeline, so course_, playing_ and alive() are looked at again after each one.
 */
#include "engine/layout/Timeline.h"

#include "engine/draw/Program.h"
#include "engine/draw/Sprite.h"
#include "engine/node/View.h"

#include <algorithm>

namespace engine {

namespace {

// Where an animated node stands, how large it is and how far turned when no timeline plays, so that a
// clip can be broken off, begun again or played beside other movements without leaving a trace.
class Rest : public View {
public:
	using View::View;

	// What differs from the last shown value was set by others and becomes the new rest. With a
	// rest at 100 shown at 120, a restart keeps 100; had the node been put at 300, 300 would be
	// the rest. Several tracks on one node may call this in turn, as the second call finds nothing
	// changed.
	void begin()
	{
		if (node.getPosition() != shownPlace_)
			place_ = shownPlace_ = node.getPosition(); // somebody has put it elsewhere since
		if (scaleOf(node) != shownScale_)
			scale_ = shownScale_ = scaleOf(node);
		if (node.getRotation() != shownTurn_)
			turn_ = shownTurn_ = node.getRotation();
	}
	// With a rest of 100 shown at 110 and the node now at 115, the rest becomes 105, and an offset
	// of 20 puts it at 125. A coordinate that isn't given keeps the node's present value, so that
	// x and y may come from separate tracks.
	void move(std::optional<double> x, std::optional<double> y)
	{
		place_ = place_ + (node.getPosition() - shownPlace_); // what others have moved it by stays
		shownPlace_ = {x ? place_.x + *x : node.getPositionX(), y ? place_.y + *y : node.getPositionY()};
		node.setPosition(shownPlace_);
	}
	// The factors multiply the rest. A scale set by others replaces the rest outright, where
	// move() and turn() add the difference.
	void scale(double x, double y)
	{
		if (scaleOf(node) != shownScale_)
			scale_ = scaleOf(node);
		shownScale_ = {scale_.x * x, scale_.y * y};
		node.setScale(shownScale_.x, shownScale_.y);
	}
	void turn(double degrees)
	{
		turn_ += node.getRotation() - shownTurn_;
		shownTurn_ = turn_ + degrees;
		node.setRotation(shownTurn_);
	}

protected:
	// A copy may be made in the middle of a clip. Without these values its rest would be taken
	// from the displaced state that it was copied in.
	void onClone(Node &copy) const override
	{
		auto rest = copy.as<Rest>();
		rest->place_ = place_, rest->shownPlace_ = shownPlace_;
		rest->scale_ = scale_, rest->shownScale_ = shownScale_;
		rest->turn_ = turn_, rest->shownTurn_ = shownTurn_;
	}

private:
	static Point scaleOf(const Node &node) { return {node.getScaleX(), node.getScaleY()}; }

	// The order of declaration matters: each shown value is initialised from the rest before it.
	Point place_ = node.getPosition(), shownPlace_ = place_, scale_ = scaleOf(node), shownScale_ = scale_;
	double turn_ = node.getRotation(), shownTurn_ = turn_;
};

uint8_t byte(double value)
{
	return static_cast<uint8_t>(std::clamp(value, 0.0, 255.0));
}

// Place, scale and turn go through Rest and are relative; the other properties are set outright.
// Hidden and picture take the key that was reached last, since there is nothing between two of
// their keys.
void apply(Node &node, const Clip::Track &track, double frame)
{
	using Property = Clip::Property;
	auto v = track.at(frame);
	switch (track.property) {
	case Property::x: node.as<Rest>()->move(v[0], {}); break;
	case Property::y: node.as<Rest>()->move({}, v[0]); break;
	case Property::position: node.as<Rest>()->move(v[0], v[1]); break;
	case Property::scale: node.as<Rest>()->scale(v[0], v[1]); break;
	case Property::rotation: node.as<Rest>()->turn(v[0]); break;
	case Property::opacity: node.setOpacity(v[0]); break;
	case Property::skew: node.setSkew({v[0], v[1]}); break;
	case Property::color: node.setColor({byte(v[0]), byte(v[1]), byte(v[2]), 255}); break;
	case Property::hidden: node.setVisible(track.keyAt(frame).value[0] == 0); break;
	case Property::position3D: node.setPosition(v[0], v[1]); break;
	case Property::rotation3D: node.setRotation3D({v[0], v[1], v[2]}); break;
	case Property::material:
		if (auto &program = node.getProgramState())
			program->set(track.uniform, std::array<float, 4>{float(v[0]), float(v[1]), float(v[2]), float(v[3])});
		break;
	case Property::picture:
		if (auto sprite = dynamic_cast<Sprite *>(&node))
			sprite->setSpriteFrame(track.keyAt(frame).text, false);
		break;
	}
}

// "a/b" looks for a, then for b from there. An empty path gives the starting node, and a name that
// isn't found ends the search with an empty reference.
Ref<Node> findTarget(Node &from, std::string_view path)
{
	Ref<Node> node(&from);
	while (!path.empty() && node) {
		auto end = std::min(path.find('/'), path.size());
		node = node->find(path.substr(0, end));
		path.remove_prefix(std::min(end + 1, path.size()));
	}
	return node;
}

} // namespace

// Needs at least one key, and keys sorted by frame. Before the first key it gives the first; of
// several on one frame, the last.
const Clip::Key &Clip::Track::keyAt(double frame) const
{
	auto after = std::upper_bound(keys.begin(), keys.end(), frame, [](double at, const Key &key) { return at < key.frame; });
	return after == keys.begin() ? keys.front() : *(after - 1);
}

Clip::Numbers Clip::Track::at(double frame) const
{
	const Key &from = keyAt(frame);
	// Outside the keys the nearest value holds. Past this line a next key exists and lies later
	// than the frame, so the length below is above zero.
	if (frame <= from.frame || &from == &keys.back())
		return from.value;
	const Key &to = *(&from + 1);
	double length = to.frame - from.frame, t = (frame - from.frame) / length;
	Numbers value;
	// A cubic Hermite curve, used when both keys have slopes; the easing plays no part then.
	// Slopes are per second and are scaled by the length of the stretch: over 30 frames, 0.5 s, a
	// slope of 100 counts as 50.
	if (from.slopes && to.slopes) {
		double seconds = length / rate, t2 = t * t, t3 = t2 * t;
		for (size_t i = 0; i < value.size(); i++)
			value[i] = (2 * t3 - 3 * t2 + 1) * from.value[i] + (t3 - 2 * t2 + t) * from.slopes->second * seconds +
					   (3 * t2 - 2 * t3) * to.value[i] + (t3 - t2) * to.slopes->first * seconds;
		return value;
	}
	t = easing(t);
	for (size_t i = 0; i < value.size(); i++)
		value[i] = lerp(from.value[i], to.value[i], t);
	return value;
}

Timeline::Timeline(std::shared_ptr<const Clip> clip)
	: clip_(std::move(clip)), events_(clip_->events), from_(0), to_(clip_->frames), speed_(clip_->speed)
{
}

// The order of the two frames doesn't give the direction: play(30, 10) runs from 10 to 30. The
// wrap mode is replaced here, so a reverse mode has to be set after this call.
void Timeline::play(double from, double to, bool loop)
{
	from_ = std::min(from, to);
	to_ = std::max(from, to);
	setWrapMode(loop ? Wrap::loop : Wrap::normal);
	begin();
}

void Timeline::begin()
{
	bool backwards = wrap_ == Wrap::reverse || wrap_ == Wrap::loopReverse || wrap_ == Wrap::pingPongReverse;
	backwards_ = backwards;
	at_ = backwards ? to_ : from_;
	playing_ = fresh_ = true;
	// Tells moveTo() and advance() that a callback has begun another course while they were at
	// work.
	course_++;
	// After its end the timeline is no longer attached and has to be run on its node again. One
	// that has no node yet only gets its state set, and start() does the rest.
	if (on_ && !attached_) {
		Ref<Node> node = on_;
		node->run(Ref<Action>(this)); // start() shows the first frame
	} else if (on_) {
		show();
	}
}

// begin() comes first, as it resets the frame and the flags that are set after it. The frame is
// limited to the whole clip, not to the range being played. With fresh_ off, the events on this
// frame aren't told after a resume().
void Timeline::hold(double frame)
{
	begin();
	at_ = std::clamp(frame, 0.0, clip_->frames);
	playing_ = fresh_ = false;
	if (on_)
		show();
}

void Timeline::resume()
{
	if (alive())
		playing_ = true;
}

void Timeline::setWrapMode(Wrap wrap)
{
	if (wrap == wrap_)
		return;
	wrap_ = wrap;
	if (fresh_ && playing_) // not under way yet: the direction decides where it starts
		begin();
}

// Counts the present range, so it belongs after play(from, to): 60 frames in 2 seconds give a
// speed of 0.5.
void Timeline::setDuration(double seconds)
{
	speed_ = seconds > 0 ? (to_ - from_) / Clip::rate / seconds : 1e9;
}
double Timeline::duration() const
{
	// A looping timeline has no end and reports 0, as does one whose speed isn't above zero.
	return loops() ? 0 : speed_ > 0 ? (to_ - from_) / Clip::rate / speed_ : 0;
}

void Timeline::setFrameEventCallback(const Owner &owner, std::function<void(const std::string &)> callback)
{
	onEvent_ = {owner.life(), std::move(callback)};
}

void Timeline::setLastFrameCallback(const Owner &owner, std::function<void()> callback)
{
	onLastFrame_ = {owner.life(), std::move(callback)};
}

void Timeline::setFrameEvents(std::vector<Clip::Event> events)
{
	// moveTo() tells events in the order of this list; a stable sort keeps those on the same frame
	// as they were given.
	std::stable_sort(events.begin(), events.end(), [](auto &a, auto &b) { return a.frame < b.frame; });
	events_ = std::move(events);
}

void Timeline::start(Node &node)
{
	Action::start(node);
	attached_ = true;
	if (on_ != &node) {
		on_ = Ref<Node>(&node);
		// The comparison keeps the end of an earlier node from disposing a timeline that has moved
		// on to another one.
		node.onDestroyed(*this, [this, &node] {
			if (on_ == &node)
				dispose();
		});
	}
	// Targets are looked up at every start and stay parallel to the tracks; a track without a node
	// keeps an empty place.
	targets_.clear();
	for (auto &track : clip_->tracks) {
		targets_.push_back(findTarget(node, track.path));
		if (auto &target = targets_.back())
			target->as<Rest>()->begin();
	}
	show();
}

void Timeline::show()
{
	for (size_t i = 0; i < targets_.size(); i++)
		if (targets_[i])
			apply(*targets_[i], clip_->tracks[i], at_);
}

// All events up to that frame and on it; each sees the nodes as they stand at its frame.
bool Timeline::moveTo(double frame)
{
	int course = course_;
	double before = at_;
	bool first = std::exchange(fresh_, false);
	auto passed = [&](const Clip::Event &event) {
		// The frame it stands on was told by the step before, unless the pass is just beginning:
		// from 10 to 20, an event on 10 is left out and one on 20 is included.
		if (event.frame == before)
			return first;
		return backwards_ ? event.frame < before && event.frame >= frame : event.frame > before && event.frame <= frame;
	};
	// A copy, because a callback may replace the events while they are being told.
	std::vector<Clip::Event> due;
	std::copy_if(events_.begin(), events_.end(), std::back_inserter(due), passed);
	if (backwards_)
		std::stable_sort(due.begin(), due.end(), [](auto &a, auto &b) { return a.frame > b.frame; });
	for (size_t i = 0; i < due.size(); i++) {
		if (at_ != due[i].frame) {
			at_ = due[i].frame;
			show();
		}
		if (onEvent_.second && !onEvent_.first.expired()) {
			auto callback = onEvent_.second; // it may set another one
			callback(due[i].name);
		}
		if (!alive() || !on_ || course != course_)
			return false;
		// After a pause in a callback, the other events of the same frame are still told; then it
		// stays on that frame.
		if (!playing_ && (i + 1 == due.size() || due[i + 1].frame != at_))
			return false;
	}
	at_ = frame;
	show();
	return true;
}

// Each turn of the loop plays one pass or the rest of the time. A looping clip of 30 frames given
// 1.2 s covers 72 frames: two passes and 12 frames of the third. The result is -1 while it goes
// on, or the seconds left over once it has ended.
double Timeline::advance(double seconds)
{
	Ref<Timeline> self(this); // a callback may drop the last reference
	for (int passes = 0; playing_ && alive() && speed_ > 0; passes++) {
		double end = backwards_ ? from_ : to_, left = std::abs(end - at_), step = seconds * Clip::rate * speed_;
		if (to_ == from_ && passes > 0)
			return -1; // a pass that takes no time is played once a frame
		if (step < left - 1e-6) {
			double frame = at_ + (backwards_ ? -step : step), whole = std::round(frame);
			moveTo(std::abs(frame - whole) < 1e-6 ? whole : frame); // sums of fractions must not miss an event
			return -1;
		}
		// Taken off before any callback, so that a course begun in one goes on with just the time
		// that is left.
		seconds -= left / (Clip::rate * speed_);
		if (!moveTo(end))
			continue;
		int course = course_;
		if (onLastFrame_.second && !onLastFrame_.first.expired()) {
			auto callback = onLastFrame_.second;
			callback();
		}
		if (!alive() || !on_)
			return -1;
		if (course != course_)
			continue;
		if (!loops()) {
			// The node is kept but no longer attached, which is how begin() knows to run the
			// timeline again.
			playing_ = attached_ = false;
			return std::max(seconds, 0.0);
		}
		// When turning round, the events of the last frame have just been told and aren't
		// repeated. A jump back to the start is a new pass, so the events on its first frame are
		// due.
		if (wrap_ == Wrap::pingPong || wrap_ == Wrap::pingPongReverse) {
			backwards_ = !backwards_;
		} else {
			at_ = backwards_ ? to_ : from_;
			fresh_ = true;
		}
	}
	return -1;
}

// The copy starts at the beginning, without node or callbacks. begin() comes last because the
// range and wrap mode decide the first frame.
Ref<Action> Timeline::copy() const
{
	auto other = make<Timeline>(clip_);
	other->events_ = events_;
	other->from_ = from_, other->to_ = to_, other->speed_ = speed_, other->wrap_ = wrap_;
	other->begin();
	return other;
}

void Timeline::onDispose()
{
	on_ = nullptr;
	targets_.clear();
	onEvent_ = {};
	onLastFrame_ = {};
}

std::vector<std::string> AnimationManager::getAnimationNames() const
{
	std::vector<std::string> names;
	for (auto &clip : clips_)
		names.push_back(clip->name);
	return names;
}

bool AnimationManager::has(std::string_view name) const
{
	return find(name) != nullptr;
}

// An exact name wins wherever it stands in the list; otherwise the first clip that serves all is
// taken. The pointer leads into clips_, so it must not be kept across add().
const std::shared_ptr<const Clip> *AnimationManager::find(std::string_view name) const
{
	const std::shared_ptr<const Clip> *forAll = nullptr;
	for (auto &clip : clips_)
		if (clip->name == name)
			return &clip;
		else if (clip->servesAll && !forAll)
			forAll = &clip;
	return forAll;
}

Ref<Timeline> AnimationManager::getAnimation(std::string_view name) const
{
	auto clip = find(name);
	return clip ? make<Timeline>(*clip) : Ref<Timeline>();
}

// A replaced clip keeps its place in the order, and timelines already made from the old one go on
// with it. The clip must not be null.
void AnimationManager::add(std::shared_ptr<const Clip> clip)
{
	for (auto &known : clips_)
		if (known->name == clip->name) {
			known = std::move(clip);
			return;
		}
	clips_.push_back(std::move(clip));
}

bool AnimationManager::addClip(std::string_view json)
{
	auto clip = readClip(json);
	if (clip)
		add(clip);
	return clip != nullptr;
}

// The list is copied and the clips are shared, so a later add() on one manager doesn't change the
// other.
Ref<Node> AnimationManager::makeClone() const
{
	auto copy = make<AnimationManager>();
	copy->clips_ = clips_;
	return copy;
}

} // namespace engine
