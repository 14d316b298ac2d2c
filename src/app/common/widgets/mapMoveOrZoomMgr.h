#pragma once

#include "app/common/widgets/MapMotion.h"
#include "engine/node/View.h"

namespace game {

// Lets fingers pan and zoom a map node: an unseen layer among the map's children, which moves and ends with it.
//
//	auto &mgr = mapMoveOrZoomMgr::create(*map, {.zorder = -1});
//	mgr.moveMapByTarget(screenCentre, castle, {.duration = 0.5, .scale = 1}); // then MESSAGE_UI_MOVEANDZOOMACTION_DONE
class mapMoveOrZoomMgr : public View, public MapMotion {
public:
	struct Def {
		int zorder = 0;              // among the map's children: those in front get touches first
		double torrenanceBottom = 0; // how far the map's lower edge may rise above the padding, at scale 1
	};
	static mapMoveOrZoomMgr &create(Node &map, const Def &def, double paddingBottom = 0, double paddingTop = 0);
	explicit mapMoveOrZoomMgr(Node &layer);

	void doModal(); // from now on one finger drags the map at once; no glide and no zoom

private:
	Map getMap() const override;
	void setMap(const Map &map) override;
	void moveAndZoomDone() override;
	void onExit() override;

	Point inParent(Point world) const;
	void listenToFingers();
	bool touch(TouchPhase phase, const Touch &touch);
	void drag(TouchPhase phase, const Touch &touch);

	Node &map_;
	std::vector<std::pair<int, TouchPoint>> down_; // by the finger's own number
	TouchDispatcher::Id listener_ = 0;
	Scheduler::Handle frames_ = 0;
};

} // namespace game
