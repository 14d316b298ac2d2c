/*
 * Joins a map node to MapMotion: touches and frames go in, and the place, anchor and scale that
 * come out are written to the node. Each finger passes through touch(), which numbers it and hands
 * an Event to onTouches(). After doModal() another listener takes over and drag() moves the map
 * itself, past onTouches(). Both paths tell points in the space of the map's parent.
 */
#include "app/common/widgets/mapMoveOrZoomMgr.h"

#include "app/common/gameMessageManager.h"
#include "engine/node/Director.h"

namespace game {

static MapMotion::Screen screen()
{
	auto &metrics = director().screen();
	return {metrics.size, metrics.insets.bottom};
}

mapMoveOrZoomMgr &mapMoveOrZoomMgr::create(Node &map, const Def &def, double paddingBottom, double paddingTop)
{
	map.setAnchorHonoured(true);
	auto layer = make<Node>();
	// The constructor takes the layer's parent as its map, so the layer must hang under the map
	// before the component is made.
	map.addChild(layer, def.zorder, "mapMoveOrZoomMgr");
	auto *mgr = layer->as<mapMoveOrZoomMgr>();
	mgr->torrenanceBottom_ = def.torrenanceBottom;
	mgr->setPadding(paddingTop, paddingBottom);
	mgr->raiseLimits();
	mgr->setMapPosition({0, paddingBottom});
	return *mgr;
}

mapMoveOrZoomMgr::mapMoveOrZoomMgr(Node &layer)
	: View(layer), MapMotion(gGlobalVal->mapScales, screen()), map_(*layer.getParent())
{
	listenToFingers();
	frames_ = director().scheduler().schedule(*this, [this](double dt) { update(dt); });
}

void mapMoveOrZoomMgr::onExit()
{
	// The scheduled lambda holds this, so it must not run once the component has gone.
	director().scheduler().unschedule(frames_);
}

MapMotion::Map mapMoveOrZoomMgr::getMap() const
{
	return {map_.getContentSize(), map_.getPosition(), map_.getAnchorPoint(), map_.getScale()};
}

void mapMoveOrZoomMgr::setMap(const Map &map)
{
	map_.setAnchorPoint(map.anchor);
	map_.setScale(map.scale);
	map_.setPosition(map.position);
}

void mapMoveOrZoomMgr::moveAndZoomDone()
{
	send("MESSAGE_UI_MOVEANDZOOMACTION_DONE");
}

// The map's position is in its parent's space. Touches are brought there too, so that a finger's
// step can be added to the position whatever the map's own scale.
Point mapMoveOrZoomMgr::inParent(Point world) const
{
	return map_.getParent() ? map_.getParent()->toNode(world) : world;
}

void mapMoveOrZoomMgr::listenToFingers()
{
	listener_ = director().touches().listen(node, {.began = [this](const Touch &one) { return touch(TouchPhase::began, one); },
												   .moved = [this](const Touch &one) { touch(TouchPhase::moved, one); },
												   .ended = [this](const Touch &one) { touch(TouchPhase::ended, one); },
												   .cancelled = [this](const Touch &one) { touch(TouchPhase::cancelled, one); }});
}

// Fingers come one by one. A move is told with all that are down, since two of them make a pinch.
bool mapMoveOrZoomMgr::touch(TouchPhase phase, const Touch &touch)
{
	auto known = std::find_if(down_.begin(), down_.end(), [&](auto &one) { return one.first == touch.id; });
	if (phase == TouchPhase::began) {
		if (!map_.isShown())
			return false;
		// With 0 and 1 down, lifting 0 frees that number, and the next finger to land gets it and
		// pans.
		int id = 0; // the lowest free one
		while (std::any_of(down_.begin(), down_.end(), [id](auto &one) { return one.second.id == id; }))
			id++;
		// Keeps down_ sorted by id: with 0 and 2 down, the new finger gets 1 and goes between
		// them. The insertion invalidates the old iterator, hence the new value of known.
		known = down_.insert(down_.begin() + std::min<long>(id, static_cast<long>(down_.size())), {touch.id, {{}, id}});
	}
	// A finger refused at its beginning, since the map was hidden, is not in the list, and its
	// later phases are dropped here.
	if (known == down_.end())
		return false;
	known->second.at = inParent(touch.current);
	// Copies the point, so that a lifted finger is still in its event after it has left down_.
	Event event{phase, {known->second}};
	if (phase == TouchPhase::moved) {
		event.points.clear();
		for (auto &[finger, point] : down_)
			event.points.push_back(point);
	} else if (phase != TouchPhase::began) {
		down_.erase(known);
	}
	onTouches(event, director().scheduler().now());
	return true;
}

void mapMoveOrZoomMgr::doModal()
{
	auto &touches = director().touches();
	touches.cancel(listener_);
	touches.remove(listener_);
	// Shared by the handlers, which outlive this call. It turns away a second finger until the
	// first is lifted or cancelled.
	auto busy = std::make_shared<bool>(false);
	auto end = [this, busy](const Touch &touch) {
		*busy = false;
		drag(TouchPhase::ended, touch);
	};
	listener_ = touches.listen(node, {.began =
										  [this, busy](const Touch &touch) {
											  if (*busy || !map_.isShown())
												  return false;
											  drag(TouchPhase::began, touch);
											  return *busy = true;
										  },
									  .moved = [this](const Touch &touch) { drag(TouchPhase::moved, touch); },
									  .ended = end,
									  .cancelled = end});
}

// The map follows from the first step, but the gesture counts as a drag only beyond 20 from its
// start: at 15 the map has moved and isMoveState() is still false. Once set, it stays so until the
// end, even if the finger comes back. While locked, the map rests but observers are still told.
void mapMoveOrZoomMgr::drag(TouchPhase phase, const Touch &touch)
{
	singleTouch_ = true;
	if (phase == TouchPhase::began)
		ifMoveState_ = false;
	if (phase == TouchPhase::moved && !moveAndZoomFlag_)
		setMapPosition(getMap().position + (inParent(touch.current) - inParent(touch.previous)));
	if (phase == TouchPhase::moved && (touch.current - touch.start).length() > TOUCH_IGNORE_DISTANCE)
		ifMoveState_ = true;
	auto &observer = phase == TouchPhase::began   ? touchesBeganCB_
					 : phase == TouchPhase::moved ? touchesMovedCB_
												  : touchesEndedCB_;
	if (observer)
		observer({phase, {{inParent(touch.current), 1}}});
	if (phase == TouchPhase::ended) // the observer has asked whether it was a drag
		ifMoveState_ = false;
}

} // namespace game
