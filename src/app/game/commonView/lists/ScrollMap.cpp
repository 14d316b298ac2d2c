/*
 * Pans, zooms and moves a map by changing the content's scale and the scroll offset together.
 * Touches collect in fingers_; one that joins or leaves sets new starting values, and the last one
 * lifted goes to settle(), which hands its throw to ScrollRect and sends a pinched scale back
 * within the resting limits. That return and an animated scrollTo() share targetOffset_,
 * targetScale_ and scrollLocation_, and onUpdate() carries both out. After a change of scale the
 * bounds are computed again before the offset is set.
 */
#include "app/game/commonView/lists/ScrollMap.h"

#include "engine/node/Director.h"
#include "engine/node/Easing.h"
#include "engine/widget/tapping.h"

namespace game {

namespace {

constexpr size_t samplesKept = 6;
constexpr double wheelStep = 0.1;
constexpr double frame = 1 / 60.0;

} // namespace

ScrollMap::ScrollMap(Node &view) : ScrollRect(view) {}

void ScrollMap::setMap(const Ref<Node> &map, Point margin)
{
	map->removeFromParent(false);
	map->setAnchorPoint({0, 0});
	// A map 3000 wide with a margin of 1000 stands at -500 in a container 2000 wide, so a pull can
	// uncover 500 at each side.
	map->setPosition(-margin.x / 2, -margin.y / 2);
	addContentView(map);
	setContainerSize({map->getContentSize().width - margin.x, map->getContentSize().height - margin.y});
	setHorizontalElasticWidth(margin.x / 2);
	setVerticalElasticHeight(margin.y / 2);
	setScrollDecelerationRate(0.06);
}

double ScrollMap::computeMininumScale(std::optional<double> least) const
{
	Size content = getContainerSize(), view = node.getContentSize();
	if (content.width <= 0 || content.height <= 0)
		return least.value_or(minScale_);
	// Content of 2000 by 1000 in a view of 1000 by 800 needs 0.5 and 0.8 to cover it, so a least
	// scale of 0.7 gives 0.8.
	return std::max({least.value_or(minScale_), view.width / content.width, view.height / content.height});
}

// --- fingers

void ScrollMap::setTouchEnabled(bool enabled)
{
	if (enabled == isTouchEnabled())
		return;
	fingers_.clear();
	if (!enabled) {
		director().touches().remove(std::exchange(listener_, 0));
		return;
	}
	auto lifted = [this](const Touch &touch) { onTouchEnded(touch); };
	listener_ = director().touches().listen(node, {.began = [this](const Touch &touch) { return onTouchBegan(touch); },
												   .moved = [this](const Touch &touch) { onTouchMoved(touch); },
												   .ended = lifted,
												   .cancelled = lifted,
												   .watches = true});
	// The wheel's listener is added once and stays when touches are turned off; onMouseScroll()
	// checks for that itself.
	if (!std::exchange(isWheelHeard_, true))
		director().touches().listenWheel(node, [this](Point cursor, Point amount) { return onMouseScroll(cursor, amount); });
}

Point ScrollMap::middle() const
{
	return fingers_.size() < 2 ? fingers_[0].at() : (fingers_[0].at() + fingers_[1].at()) * 0.5;
}

bool ScrollMap::onTouchBegan(const Touch &touch)
{
	if (!node.isShown() || !node.hits(touch.current) || fingers_.size() >= (scaleEnabled_ ? 2u : 1u))
		return false;
	fingers_.push_back({touch.id, touch.current});
	scrollLocation_ = false;
	if (fingers_.size() == 1) {
		if (speed() > caughtFrom) // the finger stops the map, and opens nothing there
			director().touches().claim(touch.id, listener_);
		arrivals_.clear();
		beginDrag(touch.current);
	} else {
		director().touches().claim(fingers_[0].id, listener_); // it rests there, or zooms; the second one may still tap
		startPosition_ = scrollOffset_;
		touchStartScale_ = getContainerScale();
		touchStartPosition_ = middle();
		// At least 1, since pinch() divides by it.
		touchStartDistance_ = std::max(1.0, (fingers_[0].at() - fingers_[1].at()).length());
	}
	lastTouchPosition_ = middle();
	return true;
}

void ScrollMap::onTouchMoved(const Touch &touch)
{
	auto finger = std::find_if(fingers_.begin(), fingers_.end(), [&](auto &one) { return one.id == touch.id; });
	if (finger == fingers_.end())
		return;
	finger->isDrag |= !isTap(touch);
	if (finger->isDrag)
		director().touches().claim(touch.id, listener_);
	finger->moves.push_back({touch.current, director().scheduler().now()});
	if (finger->moves.size() > samplesKept)
		finger->moves.pop_front();
	// Less than a point either way isn't lost: lastTouchPosition_ stays as it was, so small moves
	// add up.
	if (Point at = middle(), moved = at - lastTouchPosition_; std::abs(moved.x) >= 1 || std::abs(moved.y) >= 1) {
		lastTouchPosition_ = at;
		setScrollOffset(draggedOffset(at - touchStartPosition_));
	}
	if (fingers_.size() == 2)
		pinch();
}

void ScrollMap::pinch()
{
	double distance = (fingers_[0].at() - fingers_[1].at()).length(), wanted = distance / touchStartDistance_ * touchStartScale_;
	if (std::abs(distance - touchStartDistance_) > tapReach) // who zooms opens nothing, though one finger may hardly move
		director().touches().claim(fingers_[1].id, listener_);
	// On a small map the scale that covers the view may exceed dragMaxScale_; the inner min keeps
	// the lower limit from passing the upper one.
	double scale = clamp(wanted, std::min(computeMininumScale(dragMinScale_), dragMaxScale_), dragMaxScale_);
	Point at = contentContainer->toNode(middle()), before = scrollOffset_;
	anchorPoint_ = at;
	zoomAbout(at, scale);
	// The drag's start shifts along with the zoom, or the next move would take that shift back.
	startPosition_ = startPosition_ + scrollOffset_ - before;
}

// That point of the content stays where it is on the screen.
void ScrollMap::zoomAbout(Point inContent, double scale)
{
	// Needs the old scale, so it comes before setScale(). From scale 1 to 1.5 with offset 100, a
	// point at 400 moves to 600 and the offset to 300: it lies 300 from the view's edge both
	// times.
	Point offset = scrollOffset_ + inContent * (scale - getContainerScale());
	contentContainer->setScale(scale);
	computeOffsetBounds();
	setScrollOffset(offset);
}

// Takes the scale as given, without the resting limits; only the offset is clamped.
void ScrollMap::zoomTo(double scale)
{
	Size view = node.getContentSize();
	zoomAbout(contentContainer->toNode(node.toWorld({view.width / 2, view.height / 2})), scale);
	setScrollOffset({clamp(scrollOffset_.x, 0, highBounds_.x), clamp(scrollOffset_.y, 0, highBounds_.y)});
}

void ScrollMap::onTouchEnded(const Touch &touch)
{
	if (fingers_.empty())
		return;
	Finger first = fingers_[0];
	std::erase_if(fingers_, [&](auto &one) { return one.id == touch.id; });
	if (!fingers_.empty()) { // the other one goes on from where it is
		touchStartPosition_ = lastTouchPosition_ = fingers_[0].at();
		startPosition_ = scrollOffset_;
		return;
	}
	settle(first);
}

void ScrollMap::settle(const Finger &first)
{
	Point velocity;
	// The offset runs against the finger: 60 points to the left in 0.1 seconds give an offset
	// speed of +600. Time counts up to now, so a finger that rested before it was lifted throws
	// less, and the minimum of one frame keeps the divisor above 0.
	if (hasInertia() && first.isDrag && first.moves.size() > 1) // a tap throws nothing
		velocity = (first.moves.front().at - first.moves.back().at) *
				   (1 / std::max(frame, director().scheduler().now() - first.moves.front().time));
	double scale = getContainerScale(), resting = clamp(scale, computeMininumScale(), std::max(computeMininumScale(), maxScale_));
	// Only a pinch leaves an anchor, and it is used up here. Let go at 2.1, the map returns to the
	// default 1.8 about that point.
	if (auto anchor = std::exchange(anchorPoint_, {}); anchor && resting != scale) {
		Point offset = scrollOffset_ + *anchor * (resting - scale), high = highBoundsAt(resting);
		targetOffset_ = {clamp(offset.x, 0, high.x), clamp(offset.y, 0, high.y)};
		targetScale_ = resting;
		scrollLocation_ = true;
	}
	letGo(velocity);
}

bool ScrollMap::onMouseScroll(Point cursor, Point amount)
{
	if (!isTouchEnabled() || !enabledScrollScale_ || !node.isShown() || !node.hits(cursor))
		return false;
	// One unit of amount.y changes the scale by 0.1, within the resting limits, so nothing has to
	// spring back.
	double low = computeMininumScale(), scale = clamp(getContainerScale() + amount.y * wheelStep, low, std::max(low, maxScale_));
	zoomAbout(contentContainer->toNode(cursor), scale);
	setScrollOffset({clamp(scrollOffset_.x, 0, highBounds_.x), clamp(scrollOffset_.y, 0, highBounds_.y)});
	return true;
}

// --- going somewhere

void ScrollMap::scrollTo(Point target, double scale, bool isAnimation, std::function<void()> callback)
{
	double low = computeMininumScale();
	targetScale_ = enabledScrollScale_ ? clamp(scale, low, std::max(low, maxScale_)) : getContainerScale();
	Size view = node.getContentSize();
	// A target at 1000 with scale 1.5 in a view 800 wide gives 1500 - 400 = 1100. Near an edge the
	// clamp wins, and the place ends up off the middle.
	Point high = highBoundsAt(targetScale_), offset = target * targetScale_ - Point{view.width / 2, view.height / 2};
	targetOffset_ = {clamp(offset.x, 0, high.x), clamp(offset.y, 0, high.y)};
	if (callback)
		arrivals_.push_back(std::move(callback));
	scrollLocation_ = isAnimation;
	if (isAnimation) {
		startUpdate();
		return;
	}
	contentContainer->setScale(targetScale_);
	computeOffsetBounds();
	setScrollOffset(targetOffset_);
}

void ScrollMap::focusOn(std::string_view nodeName, bool isAnimation, std::function<void()> callback)
{
	// A node's position counts in its parent, so it goes through world coordinates to reach those
	// of the unscaled content.
	if (Ref<Node> found = contentContainer->find(nodeName))
		scrollTo(contentContainer->toNode(found->getParent()->toWorld(found->getPosition())), getContainerScale(), isAnimation,
				 std::move(callback));
}

// Waiting callbacks stay in arrivals_ for the next arrival.
void ScrollMap::stop()
{
	scrollLocation_ = false;
	ScrollRect::stop();
}

void ScrollMap::onUpdate(double seconds)
{
	if (scrollLocation_) {
		// At speed 13 and 60 frames a second, each frame covers about 22% of what is left; the
		// limit of 1 keeps a long frame from overshooting.
		double share = std::min(1.0, seconds * scrollSpeed_);
		contentContainer->setScale(lerp(getContainerScale(), targetScale_, share));
		computeOffsetBounds();
		setScrollOffset(scrollOffset_ + (targetOffset_ - scrollOffset_) * share);
	}
	ScrollRect::onUpdate(seconds);
	if (!scrollLocation_ || !isAtRest())
		return;
	// The flag and the queue are dealt with before the call, because the callback may start the
	// next scrollTo().
	scrollLocation_ = false;
	if (!arrivals_.empty()) {
		auto arrived = std::move(arrivals_.front());
		arrivals_.pop_front();
		arrived();
	}
}

bool ScrollMap::isAtRest() const
{
	return ScrollRect::isAtRest() &&
		   (!scrollLocation_ || (std::abs(getContainerScale() - targetScale_) < 0.005 && isFocusOnTarget()));
}

bool ScrollMap::isFocusOnTarget() const
{
	Point away = targetOffset_ - scrollOffset_;
	// An axis that doesn't scroll isn't asked, so it can't hold up the arrival.
	return (!scrollHorizontal_ || std::abs(away.x) < 1) && (!scrollVertical_ || std::abs(away.y) < 1);
}

} // namespace game
