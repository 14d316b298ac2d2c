/*
 * Moves a container behind a clipped view by finger, wheel or code. Drags go from onTouch()
 * through startDrag() and drag() to letGo(), which lets the content coast; scrollTo() makes a
 * timed move. Coasting and timed moves share timer_ and advance in tick(). Changes of place reach
 * the listener through Content::setPosition(), and a listener may dispose of the view or start
 * another scroll, which is why alive() and timer_ are asked again after events.
 */
#include "engine/widget/ScrollView.h"

#include "engine/draw/DrawState.h"
#include "engine/draw/Painter.h"
#include "engine/node/Director.h"
#include "engine/node/Easing.h"
#include "engine/widget/tapping.h"

namespace engine {

namespace {

constexpr double friction = 2.2;    // the share of its speed that coasting content loses each second, as e^-x
constexpr double springTime = 0.16; // in which content beyond an end is nearly back
constexpr double restSpeed = 12;    // points a second that nobody sees
constexpr double memory = 0.1;      // seconds of the drag that make the speed of the release
constexpr double topSpeed = 6000;
constexpr double softEnd = 26; // points in which a row fades away where more follows

double &part(Point &p, int axis)
{
	return axis == 0 ? p.x : p.y;
}
double part(const Point &p, int axis)
{
	return axis == 0 ? p.x : p.y;
}

// Beyond an end the content follows the finger less and less, and never further than the view is wide.
double resist(double beyond, double room)
{
	// The finger's first points beyond the end count 0.55 each, later ones less: 100 points in a
	// room of 400 show as about 48.
	return room <= 0 ? 0 : room * (1 - 1 / (beyond * 0.55 / room + 1));
}
double unresist(double shown, double room)
{
	// The inverse of resist(): 48.35 shown in a room of 400 gives back about 100. At the full room
	// the division would be by zero.
	return room <= 0 || shown >= room ? 0 : room * (1 / (1 - shown / room) - 1) / 0.55;
}

} // namespace

// Tells of every change of its place, whoever makes it.
class ScrollView::Content : public Node {
public:
	explicit Content(ScrollView &view) : view_(view), life_(view.life()) {}
	void setPosition(Point position) override
	{
		if (position == getPosition())
			return;
		Node::setPosition(position);
		if (!life_.expired())
			view_.tellScroll(ScrollEvent::containerMoved);
	}

protected:
	// Where more lies beyond a side, things fade away before it, rather than being cut off.
	void drawChildren(Painter &painter, const DrawState &state, size_t first, size_t last) override
	{
		SoftSides soft;
		Size view, inner = getContentSize();
		Point at = getPosition();
		if (!life_.expired() && view_.hasSoftEnds()) {
			view = view_.getContentSize();
			if (view_.goes(0)) {
				// The fade is as wide as what is hidden, up to softEnd. With a view of 300,
				// content of 1000 and a position of -10, the left side fades over 10 points and
				// the right over 26.
				soft.left = clamp(-at.x, 0, softEnd);
				soft.right = clamp(at.x + inner.width - view.width, 0, softEnd);
			}
			if (view_.goes(1)) {
				soft.bottom = clamp(-at.y, 0, softEnd);
				soft.top = clamp(at.y + inner.height - view.height, 0, softEnd);
			}
		}
		if (soft && first < last)
			painter.pushClip(state.world * Affine{1, 0, 0, 1, -at.x, -at.y}, view, soft);
		Node::drawChildren(painter, state, first, last);
		if (soft && first < last)
			painter.popClip();
	}
	void onChildrenChanged() override
	{
		if (!life_.expired())
			view_.onContentChanged();
	}

private:
	// Whoever holds a reference to the container can keep it longer than the view, so view_ may be
	// used only while life_ hasn't expired.
	ScrollView &view_;
	Life life_;
};

ScrollView::ScrollView()
{
	setAnchorPoint({0, 0});
	content_ = make<Content>(*this);
	content_->setCascadeOpacityEnabled(true);
	content_->setCascadeColorEnabled(true);
	content_->setCascadeGrayEnabled(true);
	// Node's version by name: the override here would add the container to itself.
	Node::addChild(content_, 0);
	setClippingEnabled(true);
	setTouchEnabled(true);
}

ScrollView::ScrollView(Size size, Direction direction) : ScrollView()
{
	direction_ = direction;
	setContentSize(size);
}

// --- content

void ScrollView::addChild(const Ref<Node> &child, int z, std::string_view name)
{
	content_->addChild(child, z, name);
}
void ScrollView::removeAllChildren()
{
	content_->removeAllChildren();
}

void ScrollView::setContentSize(Size size)
{
	Size before = getContentSize();
	Panel::setContentSize(size);
	if (size == before)
		return;
	resized(before, getInnerContainerSize());
	tellScroll(ScrollEvent::containerMoved); // what stands in it from its top has another place now, even if the content hasn't
}

void ScrollView::setInnerContainerSize(Size size)
{
	Size before = getInnerContainerSize(), view = getContentSize();
	// Never smaller than the view, which keeps the low end of range() at or below 0.
	content_->setContentSize(std::max(size.width, view.width), std::max(size.height, view.height));
	resized(view, before);
}

// The sizes were these; what was seen at the top left stays there as far as the ends allow.
void ScrollView::resized(Size view, Size content)
{
	Size size = getContentSize(), inner = getInnerContainerSize();
	if (inner.width < size.width || inner.height < size.height) {
		inner = {std::max(inner.width, size.width), std::max(inner.height, size.height)};
		content_->setContentSize(inner);
	}
	Point at = getInnerContainerPosition();
	// Positions count from the bottom, so growing content needs another y to keep its top in
	// place. With a view of 300, content of 500 and y = -200 nothing is hidden above; at 800 the
	// new y is 300 - 800 + 0 = -500, still the top.
	double hiddenAbove = at.y + content.height - view.height;
	at.y = size.height - inner.height + hiddenAbove;
	if (!dragging_ && !timer_) // else it comes back by itself
		at = {clamp(at.x, size.width - inner.width, 0), clamp(at.y, size.height - inner.height, 0)};
	content_->setPosition(at);
}

// The positions the container may rest at. A view of 300 on content of 800 gives -500 to 0; on the
// vertical axis -500 shows the top and 0 the bottom, on the horizontal one 0 shows the left side.
ScrollView::Range ScrollView::range(int axis) const
{
	Size view = getContentSize(), inner = getInnerContainerSize();
	return {axis == 0 ? view.width - inner.width : view.height - inner.height, 0};
}

Point ScrollView::atPercent(Percent x, Percent y) const
{
	Point at = getInnerContainerPosition();
	if (x)
		at.x = range(0).low * clamp(*x, 0, 100) / 100;
	if (y)
		at.y = range(1).low * (1 - clamp(*y, 0, 100) / 100);
	return at;
}

double ScrollView::getScrolledPercentVertical() const
{
	double low = range(1).low;
	// Content that fits has no way to go, and 0 stands in for a division by zero.
	return low == 0 ? 0 : (1 - getInnerContainerPosition().y / low) * 100;
}

double ScrollView::getScrolledPercentHorizontal() const
{
	double low = range(0).low;
	return low == 0 ? 0 : getInnerContainerPosition().x / low * 100;
}

// --- by code

void ScrollView::jump(Percent x, Percent y)
{
	stopScroll();
	Point at = atPercent(x, y);
	// Content::setPosition() is silent when nothing changes, so the listener is told here instead.
	if (at == getInnerContainerPosition())
		tellScroll(ScrollEvent::containerMoved);
	else
		content_->setPosition(at);
}

void ScrollView::scroll(Percent x, Percent y, double seconds, bool eased)
{
	if (seconds <= 0)
		jump(x, y);
	else
		scrollTo(atPercent(x, y), seconds, eased);
}

void ScrollView::scrollTo(Point position, double seconds, bool eased)
{
	stopScroll();
	if (!alive())
		return;
	stopTimer(); // a listener may have begun another one
	timed_ = Timed{getInnerContainerPosition(), position, seconds, 0, eased};
	// placed_ holds where scrolling last put the content; tick() takes any difference from it for
	// a move made by others.
	placed_ = timed_->from;
	timer_ = schedule([this](double passed) { tick(passed); });
}

void ScrollView::stopScroll()
{
	if (!timer_)
		return;
	// The timer goes first, so that the listener finds the scroll over and can start a new one
	// that stays.
	stopTimer();
	tellScroll(ScrollEvent::autoScrollEnded);
}

void ScrollView::stopTimer()
{
	unschedule(std::exchange(timer_, 0));
	timed_.reset();
	axes_ = {};
}

void ScrollView::tellScroll(ScrollEvent event)
{
	if (auto callback = callback_) // it may replace itself
		callback(*this, event);
}

// --- by hand

void ScrollView::onTouch(TouchPhase phase, const Touch &touch)
{
	switch (phase) {
	case TouchPhase::began: {
		// A timed move is judged by the way it has left, coasting by its speed. Below these limits
		// the content counts as arrived: it is put at its target and the touch doesn't start a
		// drag yet.
		Point left = timed_ ? timed_->to - placed_ : Point();
		bool moving = timed_ ? left.length() > tapReach : timer_ && std::hypot(axes_[0].velocity, axes_[1].velocity) > caughtFrom;
		drag_ = {};
		samples_.clear();
		if (!moving) // what is as good as there doesn't rest beside it
			content_->setPosition(getInnerContainerPosition() + left);
		stopScroll();
		if (moving && alive() && direction_ != none) // the finger catches the content, whatever item lies there
			startDrag(touch, touch.current);
		break;
	}
	case TouchPhase::moved:
		drag_ = toNode(touch.current) - toNode(touch.start);
		if (!dragging_)
			for (int axis : {0, 1}) {
				auto [low, high] = range(axis);
				// Content that fits the view can be dragged only when it bounces.
				if (goes(axis) && (bounce_ || low < high) && std::abs(part(drag_, axis)) > tapReach) {
					// Grabbing at the previous point lets this movement count, without a jump by
					// the way the finger went before.
					startDrag(touch, touch.previous);
					break;
				}
			}
		if (dragging_)
			drag(touch);
		break;
	default:
		drag_ = toNode(touch.current) - toNode(touch.start);
		if (std::exchange(dragging_, false)) {
			// Worked out before the listener runs. If that starts a drag or a scroll, the content
			// isn't let go on top of it.
			Point velocity = releaseVelocity();
			tellScroll(ScrollEvent::dragEnded);
			if (alive() && !dragging_ && !timer_)
				letGo(velocity);
		} else if (alive() && !timer_) {
			coast({}); // it may have been caught beyond an end
		}
	}
	if (alive())
		tell(phase, touch);
}

void ScrollView::startDrag(const Touch &touch, Point finger)
{
	director().touches().claim(touch.id, listenerId());
	if (!alive())
		return;
	dragging_ = true;
	grab(toNode(finger));
	samples_ = {{director().scheduler().now(), grabbed_}};
	tellScroll(ScrollEvent::dragBegan);
}

void ScrollView::grab(Point finger)
{
	grabbed_ = finger;
	// origin_ is the place without resistance: content seen 48 beyond an end in a room of 400 is
	// taken as 100 beyond, so that drag() shows it at 48 again and nothing jumps.
	origin_ = placed_ = getInnerContainerPosition();
	Size room = getContentSize();
	for (int axis : {0, 1}) { // where it would be if nothing held it back
		auto [low, high] = range(axis);
		double &at = part(origin_, axis), space = axis == 0 ? room.width : room.height;
		if (at > high)
			at = high + unresist(at - high, space);
		else if (at < low)
			at = low - unresist(low - at, space);
	}
}

void ScrollView::drag(const Touch &touch)
{
	if (getInnerContainerPosition() != placed_) // the content has grown, or code has moved it
		grab(toNode(touch.previous));
	// Counted from the grab and not from the last step, so that resist() works once on the whole
	// way.
	Point finger = toNode(touch.current), wanted = origin_ + finger - grabbed_, at = getInnerContainerPosition();
	Size room = getContentSize();
	for (int axis : {0, 1}) {
		if (!goes(axis))
			continue;
		auto [low, high] = range(axis);
		double to = part(wanted, axis), space = axis == 0 ? room.width : room.height;
		if (to > high)
			to = high + (bounce_ ? resist(to - high, space) : 0);
		else if (to < low)
			to = low - (bounce_ ? resist(low - to, space) : 0);
		part(at, axis) = to;
	}
	double now = director().scheduler().now();
	// Movements at the same moment share one sample, which keeps the latest finger.
	if (!samples_.empty() && samples_.back().time == now)
		samples_.back().finger = finger;
	else
		samples_.push_back({now, finger});
	if (samples_.size() > 32)
		samples_.erase(samples_.begin());
	move(at);
}

Point ScrollView::releaseVelocity() const
{
	double now = director().scheduler().now();
	auto first = std::find_if(samples_.begin(), samples_.end(), [&](auto &sample) { return sample.time >= now - memory; });
	// No sample within the last tenth of a second means that the finger rested, and the content
	// gets no speed.
	if (first == samples_.end() || now <= first->time)
		return {};
	// Divided by the time until now, not until the last sample, so a short halt before letting go
	// slows it: 30 points in 0.05 seconds give 600 a second, in 0.1 seconds 300.
	Point velocity = (samples_.back().finger - first->finger) * (1 / (now - first->time));
	return {clamp(velocity.x, -topSpeed, topSpeed), clamp(velocity.y, -topSpeed, topSpeed)};
}

// --- by itself

void ScrollView::letGo(Point velocity)
{
	coast(inertia_ ? velocity : Point());
	// Without a timer there is nothing to wait for, so the end is told at once.
	if (!timer_)
		tellScroll(ScrollEvent::autoScrollEnded);
}

// Starts the timer only if an axis is fast enough or stands beyond an end. No timer may be running
// when this is called, since its handle would be overwritten.
void ScrollView::coast(Point velocity)
{
	bool needed = false;
	for (int axis : {0, 1}) {
		auto [low, high] = range(axis);
		double at = part(getInnerContainerPosition(), axis), speed = goes(axis) ? part(velocity, axis) : 0;
		axes_[static_cast<size_t>(axis)] = {std::abs(speed) > restSpeed ? speed : 0};
		needed |= at < low || at > high || std::abs(speed) > restSpeed;
	}
	if (needed)
		timer_ = schedule([this](double passed) { tick(passed); });
}

// Glides, and beyond an end springs back; the same path at every frame rate. Tells whether it still moves.
bool ScrollView::coastAxis(int axis, double &at, double seconds)
{
	Axis &state = axes_[static_cast<size_t>(axis)];
	auto [low, high] = range(axis);
	if (at > low && at < high)
		state.springing = false; // also when the content has grown beneath it
	// While springing is set, content exactly at an end is still on its spring and must not be
	// taken for gliding.
	if (at >= low && at <= high && !state.springing) {
		if (state.velocity == 0)
			return false;
		// The way under steady friction, worked out in one step: a speed of 1100 carries the
		// content 1100 / 2.2 = 500 points at most, however the time is cut into frames.
		double decay = std::exp(-friction * seconds), next = at + state.velocity / friction * (1 - decay);
		if (next >= low && next <= high) {
			at = next;
			state.velocity *= decay;
			return std::abs(state.velocity) > restSpeed;
		}
		double edge = next > high ? high : low;
		// Speed falls evenly with the way. At 1100 with 250 points to the end, half of it is left
		// there.
		double left = 1 - (edge - at) * friction / state.velocity; // of its speed, when it gets there
		// The logarithm is negative and takes off the time spent on reaching the end, about 0.32
		// seconds for a half; the spring gets the rest of the frame.
		seconds += std::log(std::max(left, 1e-9)) / friction;
		state.velocity *= left;
		at = edge;
		if (!bounce_)
			return false;
	}
	bool atHigh = at > high || (at == high && state.velocity > 0);
	double edge = atHigh ? high : low;
	// Set only in the step in which the spring begins, so that tick() tells of one bounce and not
	// of one at each frame.
	state.bounced = !std::exchange(state.springing, true) && bounce_;
	state.atHigh = atHigh;
	at = smoothDamp(at, edge, state.velocity, springTime, 0, std::max(0.0, seconds));
	if (std::abs(at - edge) > 0.5 || std::abs(state.velocity) > restSpeed)
		return true;
	at = edge;
	state.velocity = 0;
	state.springing = false;
	return false;
}

void ScrollView::tick(double seconds)
{
	Point at = getInnerContainerPosition();
	bool moving;
	if (timed_) {
		Point shift = at - placed_; // the content has grown meanwhile
		timed_->from = timed_->from + shift;
		timed_->to = timed_->to + shift;
		for (int axis : {0, 1}) { // it may have become shorter, too
			auto [low, high] = range(axis);
			part(timed_->to, axis) = clamp(part(timed_->to, axis), low, high);
		}
		timed_->elapsed += seconds;
		// The tiny addition lets frame times that add up to just under the full duration count as
		// complete.
		double f = std::min(1.0, timed_->elapsed / timed_->seconds + 1e-9);
		moving = f < 1;
		double way = timed_->eased ? Easing::named("outQuint")(f) : f;
		at = moving ? timed_->from + (timed_->to - timed_->from) * way : timed_->to;
	} else {
		moving = coastAxis(0, at.x, seconds);
		// Both axes have to advance in each frame; a short-circuiting "or" would leave the second
		// one standing while the first moves.
		moving |= coastAxis(1, at.y, seconds);
	}
	auto same = [this, timer = timer_] { return alive() && timer == timer_; }; // no listener has done something else with it
	move(at);
	for (size_t axis : {0, 1})
		if (same() && std::exchange(axes_[axis].bounced, false))
			tellScroll(axis == 0 ? (axes_[axis].atHigh ? ScrollEvent::bouncedLeft : ScrollEvent::bouncedRight)
								 : (axes_[axis].atHigh ? ScrollEvent::bouncedBottom : ScrollEvent::bouncedTop));
	// stopScroll() clears the timer and tells autoScrollEnded, unless a listener has already
	// replaced this scroll.
	if (!moving && same())
		stopScroll();
}

void ScrollView::move(Point position)
{
	Point before = getInnerContainerPosition();
	auto told = life();
	// Written before the content moves, so that a move made by a listener during the event shows
	// as a difference at the next step.
	placed_ = position;
	content_->setPosition(position);
	for (int axis : {0, 1}) {
		if (told.expired())
			return;
		auto [low, high] = range(axis);
		double was = part(before, axis), is = part(position, axis);
		if (!goes(axis) || low == high)
			continue;
		// Told only on arrival: content that was already at or beyond the end tells nothing again.
		if (was < high && is >= high)
			tellScroll(axis == 0 ? ScrollEvent::reachedLeft : ScrollEvent::reachedBottom);
		else if (was > low && is <= low)
			tellScroll(axis == 0 ? ScrollEvent::reachedRight : ScrollEvent::reachedTop);
	}
}

bool ScrollView::wheel(Point amount)
{
	// Notches add to the target of a running scroll, so two quick ones go 180 points and not 90
	// from wherever the content is.
	Point at = timed_ ? timed_->to : getInnerContainerPosition(), to = at;
	for (int axis : {0, 1})
		if (goes(axis)) {
			auto [low, high] = range(axis);
			// A sideways turn moves the horizontal axis. Without one, an upright turn moves it
			// only if the view doesn't scroll vertically as well.
			double turn = axis == 1 ? -amount.y : amount.x != 0 ? -amount.x : goes(1) ? 0 : amount.y;
			part(to, axis) = clamp(part(at, axis) + turn * 90, low, high);
		}
	if (to == at)
		return false; // what is around it may go on
	scrollTo(to, 0.25, true);
	return true;
}

// --- life

void ScrollView::onEnter()
{
	// The view may enter more than once, but the wheel is listened to once.
	if (std::exchange(wheelHeard_, true))
		return;
	director().touches().listenWheel(*this, [this](Point cursor, Point amount) {
		return isTouchEnabled() && !dragging_ && canBeTouched(cursor) && wheel(amount);
	});
}

void ScrollView::onDispose()
{
	callback_ = nullptr;
	Panel::onDispose();
}

void ScrollView::copyTo(Node &copy) const
{
	Panel::copyTo(copy);
	auto &view = static_cast<ScrollView &>(copy);
	view.direction_ = direction_;
	view.bounce_ = bounce_;
	view.inertia_ = inertia_;
	view.softEnds_ = softEnds_;
	// The size comes before the position, because resizing shifts and clamps the position.
	view.setInnerContainerSize(getInnerContainerSize());
	view.setInnerContainerPosition(getInnerContainerPosition());
}

Ref<Node> ScrollView::clone() const
{
	Ref<Node> copy = makeClone();
	copyTo(*copy);
	// makeClone() brings a container of its own, so only what lies in this one is cloned, and it
	// goes in through the copy's addChild().
	for (auto &child : content_->getChildren())
		copy->addChild(child->clone());
	return copy;
}

} // namespace engine
