/*
 * Turns the touches that the director's dispatcher reports into presses of one widget. What a
 * press needs is kept in a Touching made on first use, so the getters answer without one too. The
 * first setTouchEnabled(true) that no view takes over registers a listener, which follows a single
 * finger from landing to lifting and hands its phases to onTouch(); by default they go on through
 * tell() to the guide, then the callback. Later calls only switch that listener, until onDispose()
 * removes it.
 */
#include "engine/widget/Widget.h"

#include "engine/node/Director.h"
#include "engine/node/View.h"

namespace engine {

struct Widget::Touching {
	// 0 until listen() has registered it; the setters go by that.
	TouchDispatcher::Id id = 0;
	bool enabled = false, swallow = true;
	int finger = -1; // that presses it
	Touch touch;
	TouchCallback callback, guide;
};

Widget::Widget() = default;
Widget::~Widget() = default;

Widget::Touching &Widget::touching()
{
	if (!touching_)
		touching_ = std::make_unique<Touching>();
	return *touching_;
}

void Widget::listen()
{
	TouchDispatcher::Listener listener;
	listener.began = [this](const Touch &touch) {
		if (!takes(touch))
			return false;
		// With finger 3 down, finger 5 is still accepted here, but its moves and its lifting fail
		// the comparison in goesOn, so onTouch() never hears of it.
		if (touching_->finger >= 0)
			return true; // another finger is here first
		touching_->finger = touch.id;
		touching_->touch = touch;
		onTouch(TouchPhase::began, touch);
		return true;
	};
	auto goesOn = [this](const Touch &touch) {
		if (!touching_ || touching_->finger != touch.id)
			return false;
		touching_->touch = touch;
		return true;
	};
	listener.moved = [this, goesOn](const Touch &touch) {
		if (goesOn(touch))
			onTouch(TouchPhase::moved, touch);
	};
	auto finish = [this, goesOn](TouchPhase phase) {
		return [this, goesOn, phase](const Touch &touch) {
			if (!goesOn(touch))
				return;
			// Cleared before onTouch(), so that isPressed() is already false in the callback.
			touching_->finger = -1;
			// Even a finger lifted in place gives "cancelled" if the widget was switched off or
			// left the running scene meanwhile.
			bool here = phase == TouchPhase::ended && touching_->enabled && isRunning() && liftedOn(touch);
			onTouch(here ? TouchPhase::ended : TouchPhase::cancelled, touch);
		};
	};
	listener.ended = finish(TouchPhase::ended);
	listener.cancelled = finish(TouchPhase::cancelled);
	listener.swallow = touching_->swallow;
	listener.watches = watchesTouches();
	touching_->id = director().touches().listen(*this, std::move(listener));
}

void Widget::addTouchEventListener(TouchCallback callback)
{
	touching().callback = std::move(callback);
}
bool Widget::hasTouchEventListener() const
{
	return touching_ && touching_->callback;
}
void Widget::setMildGuideCallBack(TouchCallback callback)
{
	touching().guide = std::move(callback);
}

void Widget::setTouchEnabled(bool enabled)
{
	for (auto &view : getViews())
		if (view->onSetTouchEnabled(enabled))
			return;
	if (enabled == isTouchEnabled() || !alive())
		return;
	touching().enabled = enabled;
	// Only switching on gets here without an id: for a widget that was never on, off equals off
	// and has returned above.
	if (!touching_->id)
		listen();
	else
		director().touches().setEnabled(touching_->id, enabled);
	if (!enabled && watchesTouches()) // a drag ends here
		director().touches().cancel(touching_->id);
}

bool Widget::isTouchEnabled() const
{
	return touching_ && touching_->enabled;
}

void Widget::setSwallowTouches(bool swallow)
{
	touching().swallow = swallow;
	if (touching_->id)
		director().touches().setSwallow(touching_->id, swallow);
}

bool Widget::isSwallowTouches() const
{
	return !touching_ || touching_->swallow;
}

void Widget::setEnabled(bool enabled)
{
	if (enabled == enabled_)
		return;
	enabled_ = enabled;
	onEnabled();
}

bool Widget::isPressed() const
{
	return touching_ && touching_->finger >= 0;
}
Point Widget::getTouchBeganPosition() const
{
	return touching_ ? touching_->touch.start : Point();
}
Point Widget::getTouchMovePosition() const
{
	return touching_ ? touching_->touch.current : Point();
}
Point Widget::getTouchEndPosition() const
{
	return getTouchMovePosition();
}
TouchDispatcher::Id Widget::listenerId() const
{
	return touching_ ? touching_->id : 0;
}

bool Widget::canBeTouched(Point world) const
{
	if (!enabled_ || !isRunning() || !isShown() || !hits(world))
		return false;
	// A child may stick out of a clipping parent; a point out there hits the child but not the
	// parent, and is refused.
	for (const Node *node = getParent(); node; node = node->getParent())
		if (node->isClippingEnabled() && !node->hits(world))
			return false;
	return true;
}

void Widget::showGray(Node &part, bool gray)
{
	if (gray == part.isGray())
		return;
	part.setHsl(0, -100, 0);
	part.setGray(gray);
}

bool Widget::takes(const Touch &touch) const
{
	return canBeTouched(touch.start);
}

void Widget::tell(TouchPhase phase, const Touch &)
{
	if (!touching_)
		return;
	// Called through a copy, since the guide may replace itself or dispose of the widget; the
	// latter frees touching_, hence the second test.
	if (auto guide = touching_->guide)
		guide(*this, phase);
	if (!touching_)
		return;
	if (auto callback = touching_->callback) // it may replace itself
		callback(*this, phase);
}

void Widget::onDispose()
{
	Node::onDispose();
	if (touching_ && hasDirector())
		director().touches().remove(touching_->id);
	touching_.reset();
}

void Widget::copyTo(Node &copy) const
{
	Node::copyTo(copy);
	auto &widget = static_cast<Widget &>(copy);
	widget.setEnabled(enabled_);
	if (touching_) {
		// Comes before the touch switch, so that listen() registers the copy with this value. The
		// callbacks stay behind.
		widget.setSwallowTouches(touching_->swallow);
		widget.setTouchEnabled(touching_->enabled);
	}
}

} // namespace engine
