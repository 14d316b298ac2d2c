#pragma once

#include "app/common/tabMachine/g_t.h"
#include "engine/base/Geometry.h"

namespace engine {
class Action;
class Label;
class Node;
class Skeleton;
class Timeline;
} // namespace engine

// The step library's animations and waits for them. What they change stays as it is when they are stopped.
namespace game::g_t {

Tab playSpineAnimation(Ref<Skeleton> skeleton, std::string animation); // once, on track 0
Tab waitSpineEvent(Ref<Skeleton> skeleton, std::string event);

using Curve = std::function<double(double rate)>; // from 0 to 1

Tab waitForLastFrame(Ref<Timeline> timeline);
// Runs the action and waits for it: at most as long as it takes, even if the node stands still, unless notAutoStop is set.
Tab waitForAct(Ref<Node> node, Ref<Action> action, bool notAutoStop = false);

// "quadEaseOut", "expoEaseIn"...: circle, quad, cubic, sine, expo and quint with EaseIn, EaseOut and
// EaseInOut, and "defaultLine". Empty for any other name.
Curve curve(std::string_view name);
double tweenValue(double from, double to, double elapsed, double duration, const Curve &curve = {});
// Gives a value at once, then every frame, and at last the one to reach.
Tab tween(std::function<void(double)> setter, double from, double to, double duration, Curve curve = {});
Tab tweenPos(std::function<void(Point)> setter, Point from, Point to, double duration, Curve curve = {});

Tab printText(Ref<Label> label, std::string text, double interval = 0.1); // a character more each time

// Keyframes in a line: "t=0.2,x=10,+y=5,curve=quadEaseOut|t=0.5,a=0,e=done". Each has the time t from the
// start at which it is reached, and any of x, y, s, sx, sy, r (degrees), d (radians), a (opacity), cr, cg
// and cb together; + before a name adds to what the node has. e names a step table of events to start then.
Tab timeLine(Ref<Node> node, std::string keyframes, std::vector<std::pair<std::string, Tab>> events = {});

// Moves along a smooth path through the points; the context is a SplineMover. The node may be absent.
class SplineMover : public vandoContext {
public:
	SplineMover(Ref<Node> node, double duration, std::vector<Point> points, bool needAutoRotation);
	GAME_STEP_TABLE(SplineMover, nullptr, s1, update)
	Point getCurPos() const { return position_; }
	Point getDir() const { return direction_; } // (0, 0) unless it turns the node

private:
	void s1();
	void update(double seconds);
	Point _getControlPointAtIndex(int position) const;

	Ref<Node> node_;
	double duration_, elapsed_ = 0;
	std::vector<Point> points_;
	bool turns_;
	Point position_, direction_;
};
Tab catmullRom(Ref<Node> node, double duration, std::vector<Point> points, bool needAutoRotation = false);

} // namespace game::g_t
