#pragma once

#include "app/constdef/GlobalVal.h"
#include "engine/base/Geometry.h"
#include "engine/node/Touch.h"

#include <functional>
#include <optional>
#include <vector>

namespace game {

// How a large map follows fingers: one pans it, with a glide after its lifting, two zoom about the place
// between them. The map always covers the screen between the paddings. Knows no nodes: who has the map
// gives it, hands over touches and calls update() each frame.
class MapMotion {
public:
	struct Map {
		Size size;
		Point position, anchor; // in its parent's space; a fraction of its size
		double scale = 1;
	};
	struct Screen {
		Size size;
		double bottomInset = 0;
	};
	struct TouchPoint {
		Point at;
		int id = 0; // 0: the first finger, the one that pans
	};
	struct Event {
		TouchPhase phase;
		std::vector<TouchPoint> points;
	};
	using Observer = std::function<void(const Event &event)>;

	MapMotion(MapScales &scales, Screen screen) : scales_(scales), screen_(screen) {}
	virtual ~MapMotion() = default;

	void onTouches(const Event &event, double now); // seconds on any clock
	void update(double dt);

	void setPadding(double paddingTop, double paddingBottom);
	void registerTouchesBeganCallback(Observer cb) { touchesBeganCB_ = std::move(cb); }
	void registerTouchesMovedCallback(Observer cb) { touchesMovedCB_ = std::move(cb); }
	void registerTouchesEndedCallback(Observer cb) { touchesEndedCB_ = std::move(cb); }
	void setCanNotMoveAndZoom(bool flag) { moveAndZoomFlag_ = flag; }
	bool isMoveOrZoom() const { return ifMoveSkip_; } // the current gesture has panned or zoomed
	bool isMultTouch() const { return multiTouch_; }
	bool isSingleTouch() const { return singleTouch_; }
	bool isMoveState() const { return ifMoveState_; } // the finger has gone far enough to pan

	void setScaleEndMaxAndMin(double max, double min);
	void setScaleMaxAndMin(double max, double min);
	void setMapPosition(Point position);
	void setMapScale(double scale);
	Point judgePosition(Point position, std::optional<double> scale = {}) const; // inside the limits
	double judgeScale(double scale) const;
	void setZoomAnchorPoint(Point anchor); // nothing moves on the screen
	void setScaleByTwoPoints(Point pt1, Point pt2, double scale);

	// Brings a point of the map to one of the screen, and there to a scale; gives the seconds that it takes.
	// Without a duration the speed decides. Touches do nothing meanwhile.
	struct Way {
		std::optional<double> duration = {}, speed = {}, scale = {};
		bool ignoreBoundary = false;
	};
	double moveMapByTarget(Point winPos, Point targetPos, const Way &way);
	double moveMapToPosition(Point pos, const Way &way);                        // never limited
	void setMapPositionByTarget(Point winPos, Point targetPos, const Way &way); // at once
	bool hasAction() const { return action_.has_value(); }
	void stopMoving();
	void startAutoMoveView();
	void stopAutoMoveView() { autoMoveV_ = {}; }

protected:
	virtual Map getMap() const = 0;
	virtual void setMap(const Map &map) = 0;
	virtual void moveAndZoomDone() {}
	void raiseLimits(); // so that the map can't get smaller than the screen

	bool moveAndZoomFlag_ = false; // locked
	bool singleTouch_ = false, ifMoveState_ = false;
	double paddingBottom_ = 0, paddingTop_ = 0, torrenanceBottom_ = 0;
	Observer touchesBeganCB_, touchesMovedCB_, touchesEndedCB_;

	static constexpr double TOUCH_IGNORE_DISTANCE = 20, AUTO_MOVE_MAX = 4000;

private:
	struct Sample {
		Point point;
		double time;
	};
	struct Finger { // one that is down
		int id;
		Point last = {}, origin = {};
		bool isOrigin = false; // of a pinch; the first two are
	};
	struct MoveAndZoom {
		Point from, to;
		double fromScale, toScale, duration, passed = 0;
	};
	void began(const Event &event);
	void moved(const Event &event);
	void ended(const Event &event);
	void savePoints(const Event &event, double now);
	void countOrigins();
	Finger *finger(int id);
	double begin(const MoveAndZoom &action, const Way &way);

	MapScales &scales_;
	Screen screen_;
	bool multiTouch_ = false, ifMoveSkip_ = false, isTouchesBegan_ = false;
	std::vector<Finger> fingers_;
	std::optional<Point> beganPs_;                         // where the latest finger has landed
	std::vector<Sample> moveFivePs_;                       // the last places, for the glide
	std::optional<double> touchOrgLength_, touchOrgScale_; // of a pinch at its beginning
	Point autoMoveV_;                                      // the glide, a second
	std::optional<MoveAndZoom> action_;
	struct ScaleBack {
		double from, to, passed = 0;
	};
	std::optional<ScaleBack> scaleBack_; // after a pinch beyond the resting scales
};

} // namespace game
