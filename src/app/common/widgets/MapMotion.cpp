/*
 * Turns touches into moves and zooms of a map, and goes on moving it after they end. onTouches
 * lets the handler of the phase act first and stores the points afterwards, so handlers compare
 * with the previous places. update then carries on, frame by frame, what is under way: the return
 * to an allowed scale, a commanded move, or the glide after a swipe. Each step reads the map with
 * getMap and writes it back with setMap, so a copy held across such a call is out of date.
 */
#include "app/common/widgets/MapMotion.h"

#include <algorithm>
#include <cmath>

namespace game {

static Point inMap(const MapMotion::Map &map, Point screen)
{
	// Undoes position and scale, then counts from the corner instead of the anchor. With position
	// 100, scale 2, width 400 and anchor 0.5, screen x 200 is 50 + 200 = 250 in the map.
	Point fromAnchor = (screen - map.position) * (1 / map.scale);
	return fromAnchor + Point{map.size.width * map.anchor.x, map.size.height * map.anchor.y};
}

MapMotion::Finger *MapMotion::finger(int id)
{
	auto found = std::find_if(fingers_.begin(), fingers_.end(), [id](auto &one) { return one.id == id; });
	// Points into the vector, so it is valid only until a finger is added or erased.
	return found == fingers_.end() ? nullptr : &*found;
}

void MapMotion::onTouches(const Event &event, double now)
{
	if (event.points.empty())
		return;
	if (event.phase == TouchPhase::began)
		began(event);
	else if (event.phase == TouchPhase::moved)
		moved(event);
	else
		ended(event);
	// Has to come last: it overwrites the places that moved subtracts and clears the samples that
	// ended needs for the glide.
	savePoints(event, now);
}

void MapMotion::began(const Event &event)
{
	isTouchesBegan_ = true;
	stopAutoMoveView();
	ifMoveState_ = false;
	const Finger *first = finger(0);
	// A second finger may come in the same event or later, while finger 0 is already down.
	if (event.points.size() > 1 || (first && first->isOrigin)) {
		multiTouch_ = true;
		singleTouch_ = false;
	}
	if (event.points.size() == 1 && event.points[0].id == 0)
		singleTouch_ = true;
	ifMoveSkip_ = false;
	// One finger lets a running return of the scale go on; a pinch takes it over.
	if (multiTouch_)
		scaleBack_.reset();
	if (touchesBeganCB_)
		touchesBeganCB_(event);
}

void MapMotion::moved(const Event &event)
{
	if (action_)
		return;
	const TouchPoint &p1 = event.points[0];
	if (multiTouch_ && event.points.size() > 1 && touchOrgLength_ && !moveAndZoomFlag_) {
		const TouchPoint &p2 = event.points[1];
		const Finger *one = finger(p1.id), *other = finger(p2.id);
		if (one && one->isOrigin && other && other->isOrigin && *touchOrgLength_ > 0) { // two fingers may land on one place
			// Measured from the start of the pinch, so rounding doesn't add up: at scale 1,
			// fingers that go from 100 to 150 apart give 1.5.
			setScaleByTwoPoints(p1.at, p2.at, *touchOrgScale_ * (p1.at - p2.at).length() / *touchOrgLength_);
			ifMoveSkip_ = true;
		}
	}
	if (const Finger *last = finger(p1.id); singleTouch_ && last) {
		if (ifMoveState_) {
			if (!moveAndZoomFlag_)
				setMapPosition(getMap().position + (p1.at - last->last));
			// The event that crosses the threshold only sets ifMoveState_. The map follows from
			// the next one on, by the step since the last point, and so doesn't jump by the
			// ignored distance.
			ifMoveSkip_ = true;
		} else if (beganPs_ && (p1.at - *beganPs_).length() > TOUCH_IGNORE_DISTANCE) {
			ifMoveState_ = true;
		} else {
			return;
		}
	}
	if (touchesMovedCB_)
		touchesMovedCB_(event);
}

void MapMotion::ended(const Event &event)
{
	if (!isTouchesBegan_) // only the first finger that is lifted ends a gesture
		return;
	isTouchesBegan_ = false;
	// Runs before the checks below, so an action started in the callback prevents both the scale's
	// return and the glide.
	if (touchesEndedCB_)
		touchesEndedCB_(event);
	if (multiTouch_ && !action_) {
		// A pinch may go beyond SCALE_MIN and SCALE_MAX as far as the CROSS limits; with a
		// SCALE_MAX of 2, a scale of 2.3 goes back to 2.
		double scale = getMap().scale, rest = std::max(std::min(scale, scales_.SCALE_MAX), scales_.SCALE_MIN);
		if (rest != scale) {
			stopAutoMoveView();
			scaleBack_ = ScaleBack{scale, rest};
		}
	}
	if (singleTouch_ && !action_ && event.points.size() == 1 && ifMoveState_ && !moveAndZoomFlag_)
		startAutoMoveView();
	multiTouch_ = singleTouch_ = ifMoveState_ = false;
}

void MapMotion::savePoints(const Event &event, double now)
{
	for (const TouchPoint &point : event.points) {
		if (event.phase != TouchPhase::began && event.phase != TouchPhase::moved) {
			// After any lift the other fingers' moves leave no samples until a new touch begins.
			beganPs_.reset();
			moveFivePs_.clear();
			std::erase_if(fingers_, [&](auto &one) { return one.id == point.id; });
			countOrigins();
			continue;
		}
		if (event.phase == TouchPhase::began) {
			beganPs_ = point.at;
			moveFivePs_ = {{point.at, now}};
		} else if (beganPs_) {
			// several moves within one frame are one, or a slow machine would see no time between them
			if (!moveFivePs_.empty() && moveFivePs_.back().time == now && moveFivePs_.size() > 1)
				moveFivePs_.pop_back();
			// At most five samples are kept, so the speed is that of the last moves and not of the
			// whole swipe.
			if (moveFivePs_.size() > 4)
				moveFivePs_.erase(moveFivePs_.begin());
			moveFivePs_.push_back({point.at, now});
		}
		if (!finger(point.id))
			fingers_.push_back({point.id});
		Finger &one = *finger(point.id);
		one.last = point.at;
		// Only two fingers count for the pinch. A third one waits and takes over with its next
		// move once one of the two is lifted.
		if (!one.isOrigin && std::count_if(fingers_.begin(), fingers_.end(), [](auto &other) { return other.isOrigin; }) < 2) {
			one.isOrigin = true;
			for (Finger &other : fingers_)
				other.origin = other.last;
			countOrigins();
		}
	}
}

void MapMotion::countOrigins()
{
	std::vector<Point> origins;
	for (const Finger &one : fingers_)
		if (one.isOrigin)
			origins.push_back(one.origin);
	if (origins.size() < 2) {
		touchOrgLength_.reset();
		touchOrgScale_.reset();
	} else if (!touchOrgLength_) {
		// Taken once for each pair; measuring again during the pinch would lose the scale at its
		// start.
		touchOrgLength_ = (origins[0] - origins[1]).length();
		touchOrgScale_ = getMap().scale;
	}
}

void MapMotion::startAutoMoveView()
{
	if (moveFivePs_.size() < 2)
		return;
	const Sample &first = moveFivePs_.front(), &last = moveFivePs_.back();
	if (double time = last.time - first.time; time > 0) {
		// 20 points in 0.1 s make 20 * 1.9 / 0.1 = 380 per second, before each axis is limited by
		// itself.
		Point speed = (last.point - first.point) * (1.9 / time);
		autoMoveV_ = {std::clamp(speed.x, -AUTO_MOVE_MAX, AUTO_MOVE_MAX), std::clamp(speed.y, -AUTO_MOVE_MAX, AUTO_MOVE_MAX)};
	}
}

void MapMotion::update(double dt)
{
	if (scaleBack_) {
		scaleBack_->passed += dt;
		double way = std::min(scaleBack_->passed / 0.5, 1.0);
		setMapScale(scaleBack_->from + (scaleBack_->to - scaleBack_->from) * way); // the edges stay outside meanwhile
		if (way == 1)
			scaleBack_.reset();
	}
	if (action_) {
		MoveAndZoom &a = *action_;
		a.passed += dt;
		bool isDone = a.passed >= a.duration;
		// A duration of 0 is done at the first update, so 0 / 0 never comes up.
		double way = isDone ? 1 : a.passed / a.duration;
		Map map = getMap();
		map.scale = a.fromScale * (1 - way) + a.toScale * way;
		map.position = a.from * (1 - way) + a.to * way;
		// Written without limits; whoever began the action has already applied or waived them.
		setMap(map);
		if (isDone) {
			// Cleared before the call, so that moveAndZoomDone can begin the next action.
			action_.reset();
			moveAndZoomDone();
		}
		return;
	}
	if (autoMoveV_ == Point())
		return;
	// At dt 0.02 this is 0.9 * 0.94 = 0.846 of the speed. The max stops the map in a frame longer
	// than 0.2 s instead of turning it round, and below 5 an axis stands still.
	double kept = std::max(0.0, 1 - 5 * dt) * (1 - 3 * dt);
	auto slower = [kept](double v) { return std::abs(v * kept) < 5 ? 0 : v * kept; };
	autoMoveV_ = {slower(autoMoveV_.x), slower(autoMoveV_.y)};
	setMapPosition(getMap().position + autoMoveV_ * dt);
}

void MapMotion::setPadding(double paddingTop, double paddingBottom)
{
	paddingTop_ = paddingTop;
	paddingBottom_ = paddingBottom;
}

void MapMotion::setScaleEndMaxAndMin(double max, double min)
{
	scales_.SCALE_MAX = max;
	scales_.SCALE_MIN = min;
}

void MapMotion::setScaleMaxAndMin(double max, double min)
{
	scales_.SCALE_MAXCROSS = max;
	scales_.SCALE_MINCROSS = min;
}

void MapMotion::raiseLimits()
{
	Size size = getMap().size, room{screen_.size.width, screen_.size.height - paddingBottom_ - paddingTop_ + screen_.bottomInset};
	if (size.width <= 0 || size.height <= 0)
		return;
	// The smallest scale that leaves no gap: a map of 1000 by 1000 in a room of 800 by 600 needs
	// 0.8. Limits are only raised, so a room that shrinks later doesn't lower them.
	double cover = std::max(room.width / size.width, room.height / size.height);
	scales_.SCALE_MINCROSS = std::max(scales_.SCALE_MINCROSS, cover);
	scales_.SCALE_MIN = std::max(scales_.SCALE_MIN, cover);
}

Point MapMotion::judgePosition(Point position, std::optional<double> scale) const
{
	Map map = getMap();
	double s = scale.value_or(map.scale), width = map.size.width * s, height = map.size.height * s;
	auto inside = [](double value, double min, double max) { return value > max ? max : value < min ? min : value; };
	// Keeps the map's edges at or beyond the room's. Screen 800, width 1000 and anchor 0.5 allow x
	// from 300 to 500. This needs a map that covers the room, otherwise the two bounds cross.
	return {inside(position.x, screen_.size.width - width * (1 - map.anchor.x), width * map.anchor.x),
			inside(position.y, screen_.size.height - paddingTop_ + screen_.bottomInset - height * (1 - map.anchor.y),
				   paddingBottom_ + height * map.anchor.y + torrenanceBottom_ * s)};
}

double MapMotion::judgeScale(double scale) const
{
	return std::max(std::min(scale, scales_.SCALE_MAXCROSS), scales_.SCALE_MINCROSS); // covering the screen counts more
}

void MapMotion::setMapPosition(Point position)
{
	Map map = getMap();
	map.position = judgePosition(position);
	setMap(map);
}

void MapMotion::setMapScale(double scale)
{
	Map map = getMap();
	map.scale = judgeScale(scale);
	// The new scale must be stored first, since setMapPosition judges by the scale that getMap
	// returns.
	setMap(map);
	setMapPosition(map.position);
}

void MapMotion::setZoomAnchorPoint(Point anchor)
{
	Map map = getMap();
	Point way = anchor - map.anchor;
	// Shifts the position with the anchor so that the picture stays put: width 1000 at scale 2
	// with the anchor going from 0 to 0.5 adds 1000.
	map.position = map.position + Point{way.x * map.size.width, way.y * map.size.height} * map.scale;
	map.anchor = anchor;
	setMap(map);
}

void MapMotion::setScaleByTwoPoints(Point pt1, Point pt2, double scale)
{
	Map map = getMap();
	if (map.size.width <= 0 || map.size.height <= 0)
		return;
	Point middle = inMap(map, (pt1 + pt2) * 0.5);
	// With the anchor under the middle of the fingers, the map grows around that point, unless the
	// edges force it aside.
	setZoomAnchorPoint({middle.x / map.size.width, middle.y / map.size.height});
	setMapScale(scale);
}

double MapMotion::begin(const MoveAndZoom &action, const Way &way)
{
	// A given duration counts before a speed: 600 points at 300 per second take 2 s. With neither,
	// the callers' 0 stays and the next update jumps to the goal.
	action_ = action;
	if (way.duration)
		action_->duration = *way.duration;
	else if (way.speed && *way.speed > 0)
		action_->duration = (action.to - action.from).length() / *way.speed;
	return action_->duration;
}

double MapMotion::moveMapByTarget(Point winPos, Point targetPos, const Way &way)
{
	stopMoving();
	Size size = getMap().size;
	if (size.width > 0 && size.height > 0)
		setZoomAnchorPoint({targetPos.x / size.width, targetPos.y / size.height});
	Map map = getMap();
	double scale = way.scale.value_or(map.scale);
	return begin({map.position, way.ignoreBoundary ? winPos : judgePosition(winPos, scale), map.scale, scale, 0}, way);
}

void MapMotion::setMapPositionByTarget(Point winPos, Point targetPos, const Way &way)
{
	Map map = getMap();
	double scale = way.scale.value_or(map.scale);
	// Leaves the anchor alone and adds its distance from the target: for winPos 400, anchor at
	// 500, target 200 and scale 2, x is 400 + 300 * 2 = 1000. A running action isn't stopped and
	// would overwrite this.
	Point position = winPos + (Point{map.size.width * map.anchor.x, map.size.height * map.anchor.y} - targetPos) * scale;
	map.position = way.ignoreBoundary ? position : judgePosition(position, scale);
	map.scale = scale;
	setMap(map);
}

double MapMotion::moveMapToPosition(Point pos, const Way &way)
{
	stopMoving();
	Map map = getMap();
	// Here pos is the anchor's place on the screen and is taken without limits.
	return begin({map.position, pos, map.scale, way.scale.value_or(map.scale), 0}, way);
}

void MapMotion::stopMoving()
{
	// An action dropped here ends where it is, without moveAndZoomDone.
	action_.reset();
	scaleBack_.reset();
	stopAutoMoveView();
}

} // namespace game
