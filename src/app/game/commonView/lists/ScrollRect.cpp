/*
 * Turns a drag's way and the speed at its end into an offset, and places the content container at
 * the negative of it. beginDrag notes the start, draggedOffset derives each offset from that
 * start, and letGo hands over to a scheduled update that coasts, then springs back, until both
 * speeds are zero. setScrollOffset is where the offset changes: it limits it, moves the container
 * and tells the callback. The limits come from highBounds_, which must be computed again after a
 * change of size or scale.
 */
#include "app/game/commonView/lists/ScrollRect.h"

#include "engine/node/Easing.h"

namespace game {

namespace {

constexpr double stopSpeed = 1;

// Decay alone comes near zero without reaching it; the exact 0 is what isAtRest compares with.
double settled(double velocity)
{
	return std::abs(velocity) < stopSpeed ? 0 : velocity;
}

// The finger's way becomes the content's: beyond an edge less and less, and never further than the band.
double elasticOffset(double way, double start, double high, double band)
{
	double pull = -way, base = start;
	if (double beyond = start < 0 ? -start : start - high;
		beyond > 0 && band > 0) { // pulled there before: as far as the finger had gone for it
		// Undoes the formula for shown below, so a drag that begins beyond the edge doesn't jump.
		// With a band of 500 and a start of -250 the share is 0.5 and pulled is 500, which gives
		// -250 again for no way. The cap of 0.95 keeps the divisor from 0 at the band's end.
		double share = std::min(beyond / band, 0.95), pulled = share * band / (1 - share);
		base = start < 0 ? 0 : high;
		pull += start < 0 ? -pulled : pulled;
	}
	double to = base + pull, over = to < 0 ? -to : to - high;
	if (over <= 0)
		return to;
	// With a band of 500, a pull of 500 shows 250 and one of 1500 shows 375.
	double shown = band > 0 ? band * over / (over + band) : 0;
	return to < 0 ? -shown : high + shown;
}

} // namespace

ScrollRect::ScrollRect(Node &view) : View(view), viewSize_(view.getContentSize())
{
	view.addChild(contentContainer, 0, "ScrollRect-content-container");
}

void ScrollRect::setContainerSize(Size size)
{
	contentContainer->setContentSize(size);
	computeOffsetBounds();
}

void ScrollRect::onResize()
{
	Size view = node.getContentSize(), former = std::exchange(viewSize_, view);
	// Comes before setScrollOffset, which limits by these bounds.
	computeOffsetBounds();
	// Half the change keeps the middle: from a width of 1000 to 800 the offset grows by 100.
	Point offset = scrollOffset_ + Point{former.width - view.width, former.height - view.height} * 0.5;
	setScrollOffset({clamp(offset.x, 0, highBounds_.x), clamp(offset.y, 0, highBounds_.y)});
}

Point ScrollRect::highBoundsAt(double scale) const
{
	Size content = getContainerSize(), view = node.getContentSize();
	// Content smaller than the view gets 0, so it has no way to scroll.
	return {std::max(0.0, content.width * scale - view.width), std::max(0.0, content.height * scale - view.height)};
}

void ScrollRect::setScrollOffset(Point offset)
{
	Point band; // a pinch or a flick may have led beyond it
	if (movementType_ == gMovementType::Elastic)
		band = {getHorizontalElasticWidth(), getVerticalElasticHeight()};
	offset = {clamp(offset.x, -band.x, highBounds_.x + band.x), clamp(offset.y, -band.y, highBounds_.y + band.y)};
	if (offset == scrollOffset_)
		return;
	scrollOffset_ = {scrollHorizontal_ ? offset.x : scrollOffset_.x, scrollVertical_ ? offset.y : scrollOffset_.y};
	contentContainer->setPosition(-scrollOffset_.x, -scrollOffset_.y);
	// Called through a copy, so the callback may replace itself.
	if (auto moved = moved_)
		moved(*contentContainer);
}

// --- dragged

void ScrollRect::beginDrag(Point finger)
{
	stop();
	touchStartPosition_ = finger;
	startPosition_ = scrollOffset_;
	computeOffsetBounds();
}

Point ScrollRect::draggedOffset(Point way) const
{
	if (movementType_ == gMovementType::Clamped)
		return {clamp(startPosition_.x - way.x, 0, highBounds_.x), clamp(startPosition_.y - way.y, 0, highBounds_.y)};
	return {elasticOffset(way.x, startPosition_.x, highBounds_.x, getHorizontalElasticWidth()),
			elasticOffset(way.y, startPosition_.y, highBounds_.y, getVerticalElasticHeight())};
}

void ScrollRect::letGo(Point velocity)
{
	velocity_ = {scrollHorizontal_ ? velocity.x : 0, scrollVertical_ ? velocity.y : 0};
	// The distance beyond the edge, as a speed towards it: 120 at -120, and -80 at 80 past the
	// high bound. Not being 0, it keeps the update running.
	auto back = [](double at, double high) { return at < 0 ? -at : at > high ? high - at : 0; };
	if (movementType_ == gMovementType::Elastic)
		springBackVelocity_ = {scrollHorizontal_ ? back(scrollOffset_.x, highBounds_.x) : 0,
							   scrollVertical_ ? back(scrollOffset_.y, highBounds_.y) : 0};
	startUpdate();
}

// --- by itself

void ScrollRect::stop()
{
	velocity_ = springBackVelocity_ = {};
	node.unschedule(std::exchange(update_, 0));
}

void ScrollRect::startUpdate()
{
	// A second call while the update runs adds no other.
	if (!update_)
		update_ = node.schedule([this](double seconds) {
			onUpdate(seconds);
			if (isAtRest())
				node.unschedule(std::exchange(update_, 0));
		});
}

bool ScrollRect::isAtRest() const
{
	return velocity_ == Point() && springBackVelocity_ == Point();
}

void ScrollRect::onUpdate(double seconds)
{
	applyScrollInertia(seconds);
	springBack(seconds);
}

void ScrollRect::applyScrollInertia(double seconds)
{
	if (!hasInertia() || velocity_ == Point()) {
		velocity_ = {};
		return;
	}
	auto slowed = [&](double velocity, double at, double high) {
		// Beyond an edge coasting ends at once and the spring alone moves the content.
		bool isBeyond = movementType_ == gMovementType::Elastic && (at < 0 || at > high);
		// The power makes the decay independent of the frame rate: at 0.135, a speed of 1000 is
		// 135 after a second, in however many steps.
		return isBeyond ? 0 : settled(velocity * std::pow(decelerationRate_, seconds));
	};
	velocity_ = {slowed(velocity_.x, scrollOffset_.x, highBounds_.x), slowed(velocity_.y, scrollOffset_.y, highBounds_.y)};
	setScrollOffset(scrollOffset_ + velocity_ * seconds);
}

void ScrollRect::springBack(double seconds)
{
	if (movementType_ == gMovementType::Clamped) {
		springBackVelocity_ = {};
		return;
	}
	Point to = scrollOffset_;
	auto back = [&](double &at, double high, double &velocity, bool scrolls) {
		if (at >= 0 && at <= high) {
			velocity = 0;
			return;
		}
		at = smoothDamp(at, at < 0 ? 0 : high, velocity, elasticity_, 0, seconds);
		// A locked axis must not keep the update alive.
		velocity = scrolls ? settled(velocity) : 0;
		// The update ends at speed 0, so the offset is put on the nearer edge first.
		if (velocity == 0 && scrolls)
			at = at < high / 2 ? 0 : high; // what is left can't be seen
	};
	back(to.x, highBounds_.x, springBackVelocity_.x, scrollHorizontal_);
	back(to.y, highBounds_.y, springBackVelocity_.y, scrollVertical_);
	setScrollOffset(to);
}

} // namespace game
