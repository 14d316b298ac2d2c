#pragma once

#include "engine/base/Enum.h"
#include "engine/node/Action.h"
#include "engine/node/Director.h"
#include "engine/node/Touch.h"

namespace engine {
class ScrollView;
}

// Touches on plain nodes, places of nodes, calls after a while. Buttons and layouts have their own means.
namespace game {

// Named anchors; anchorPoint() gives the fractions.
ENUM(Anchor, CENTER = 1, TOP_LEFT, TOP_CENTER, TOP_RIGHT, CENTER_LEFT, CENTER_RIGHT, BOTTOM_LEFT, BOTTOM_RIGHT, BOTTOM_CENTER);
Point anchorPoint(int anchor);

} // namespace game

namespace game::util {

// --- touches
using HitTest = std::function<bool(const Node &node, Point world)>;
bool hitTest(const Ref<Node> &node, Point world);      // edges included; nothing is never hit
bool hitAlphaTest(const Ref<Node> &node, Point world); // and something is to be seen there

// Makes a plain node clickable: a touch begins when the node is visible and hit, and so is the clip node, if any.
// A touch that is lifted or cancelled off the node comes as cancelled, else as ended. Act on ended.
using TouchHandler = std::function<void(Node &node, TouchPhase phase, Point world)>;
void addTouch(Node &node, TouchHandler func, bool swallow = false, const Ref<Node> &clip = nullptr, HitTest hitFunc = {});
void addTouchByPriority(Node &node, TouchHandler func, bool swallow = false, int priority = 0); // below 0: before the whole scene
void delTouch(Node &node);                                                                      // the one added last

// Clicks, also repeated ones while a finger rests.
struct NodeTouchParams {
	std::function<void(TouchPhase phase, Point at)> onTouch = {}; // every event, first
	std::function<bool(Point at)> onTouchBegan = {};              // whether the touch is taken
	std::function<void(Point at)> onTouchMoved = {}, onTouchEnded = {}, onTouchCancelled = {};
	std::function<void(Node &node, Point at)> clickListener = {};
	std::function<void()> sound = {}; // before each click
	bool swallows = true;
	bool isMultiTouches = false; // onTouch hears of further fingers too
	double moveDistance = 10;    // a touch that has gone farther, either way, is no click...
	bool clickInner = false;     // ...or one that ends outside the node
	Ref<Node> container = {};    // touches begin only in its present box
	double interval = 0;         // seconds between the clicks of a resting finger; 0: one click
	double intervalDelay = 0.5;  // until they begin
};
struct TouchStatus { // of the running touch; what is set here counts for it
	Point began;
	bool isMoved = false;
};
TouchStatus &bindNodeTouchEvent(Node &node, NodeTouchParams params); // as long as the node lives

// Gives a node's touches to a handler of its own, which answers at the start whether it takes them. An event is a record
// {name = "began", "moved", "ended" or "cancelled", x, y}, of a move with the point before as prevX and prevY.
TouchDispatcher::Id transferTouchEvent2Handler(Node &target, std::function<bool(const Value &event)> onTouch_,
											   bool swallows = true);

// --- places. An origin is a node's lower-left corner.
Point convertOriginToAnchorEx(Point originPos, Point anchor, Size size);
Point convertOriginToAnchor(Point originPos, const Node &node);
Point convertAnchorToOrigin(Point anchorPos, const Node &node);
Point switchSpacePos(const Node &targetNode, const Node &currentNode, Point pos); // from the current node's space to the target's
Rect calMaxBox(const Node &node);              // around the node and all in it, in its parent's space
Ref<Node> findRealNode(const Ref<Node> &node); // it, or the first of its first children that has a size
struct VirtualNode {
	Point pos, anchor;
	Size size;
};
std::optional<VirtualNode> getVirtualNode(const Ref<Node> &node); // a node without a size as its real one shows it
void layoutHorizontal(const NodeList &nodes, double space);       // a row in the middle of their parent
Point centerNode(const Ref<Node> &node);                          // of its size
bool isPointInRect(const Rect &rect, Point point);
bool isPointInNode(const Node &node, Point world); // its box as it appears in the parent, about its origin
bool isNParentVisible(const Ref<Node> &node);

// To a named anchor of a size. At a corner one offset serves both ways, inwards.
void alignNode(Node &node, Size size, int anchor = Anchor::CENTER, double offsetX = 0, std::optional<double> offsetY = {});
// The node's own anchor stays; the point at `anchor` comes to the other node's, or rectangle's.
void alignRelative(Node &node, const Node &relativeNode, Point anchor = {0.5, 0.5}, std::optional<Point> relativeAnchor = {},
				   Point offset = {});
void alignRelative(Node &node, const Rect &relative, Point anchor = {0.5, 0.5}, std::optional<Point> relativeAnchor = {},
				   Point offset = {});

void anchor(Node &node, Point point); // and places it by its anchor
void anchor(Node &node, int named);   // the same by an Anchor; other numbers change nothing
void anchor(Node &node, bool isUsed); // whether it is placed by its anchor

struct ViewParams { // what is set is applied
	std::optional<Point> anchor = {}, position = {};
	std::optional<int> tag = {}, zorder = {};
	std::optional<Size> size = {};
	Ref<Node> parent = {};
	std::optional<bool> visible = {}, enable = {}; // enable: of buttons and other widgets
	std::string name = {};
};
void initView(Node &view, const ViewParams &params);

void autoFixScrollView(ScrollView &scrollView, bool bounceable = true); // shows its content from the top

// --- calls after a while, by the global time
// The handle cancels it; time 0: at once, and 0.
Scheduler::Handle delayCall(const Owner &owner, std::function<void()> fn, double time = 0.5);
template <class F, class... A> void delayCallWithArgs(const Owner &owner, double time, F fn, A... arguments) // never at once
{
	director().scheduler().after(owner, time, [fn = std::move(fn), arguments...] { fn(arguments...); });
}
// Every interval until the time is over; the last call is told so. With preCallback the first comes at once.
Ref<engine::Action> scheduleInDuration(Node &node, std::function<void(bool isLast, int index)> callback, double time,
									   double interval = 0, bool preCallback = false);

} // namespace game::util
