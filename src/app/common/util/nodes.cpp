/*
 * Helps with nodes: touches, positions, bounds, alignment, set-up and delayed calls. Touch
 * functions register listeners with the director's dispatcher and keep the finger or click state
 * in closures or in a view on the node. The geometry works with lower left corners and anchor
 * points, and goes through world coordinates when two nodes have different parents. Timed calls
 * use the scheduler or an action that runs on the node.
 */
#include "app/common/util/nodes.h"

#include "app/common/util/Log.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/node/View.h"
#include "engine/widget/ScrollView.h"

namespace game {

// The table follows the numeric order of Anchor from CENTER to BOTTOM_CENTER, so both must change
// together. A number outside that range gives the centre.
Point anchorPoint(int anchor)
{
	static constexpr Point points[] = {{0.5, 0.5}, {0, 1}, {0.5, 1}, {1, 1}, {0, 0.5}, {1, 0.5}, {0, 0}, {1, 0}, {0.5, 0}};
	return points[anchor >= Anchor::CENTER && anchor <= Anchor::BOTTOM_CENTER ? anchor - Anchor::CENTER : 0];
}

} // namespace game

namespace game::util {

bool hitTest(const Ref<Node> &node, Point world)
{
	return node && node->hits(world);
}

// The box is tested first, then the picture's pixel at that point. A node that is not a sprite
// counts as hit anywhere in its box.
bool hitAlphaTest(const Ref<Node> &node, Point world)
{
	auto sprite = dynamic_cast<Sprite *>(node.get());
	return hitTest(node, world) && (!sprite || sprite->pixelAt(sprite->toNode(world)).a > 0);
}

namespace {

struct NodeTouch : View { // remembers the listener, for delTouch
	using View::View;
	TouchDispatcher::Id listener = 0;
};

} // namespace

static void listenToTouches(Node &node, const TouchHandler &func, bool swallow, int priority, const Ref<Node> &clip,
							const HitTest &hitFunc)
{
	auto hit = [hitFunc](const Node &on, Point world) { return hitFunc ? hitFunc(on, world) : on.hits(world); };
	// Whether the handler hears ended or cancelled depends on where the finger is at the end:
	// inside the node or outside.
	auto end = [&node, func](const Touch &touch) {
		func(node, node.hits(touch.current) ? TouchPhase::ended : TouchPhase::cancelled, touch.current);
	};
	// Shared, since the closures for the start and the end of a touch must see the same finger. -1
	// means that none is down.
	auto busy = std::make_shared<int>(-1); // the finger: one at a time
	auto done = [busy, end](const Touch &touch) {
		*busy = -1;
		end(touch);
	};
	node.as<NodeTouch>()->listener = director().touches().listen(
		node, {.began =
				   [=, &node](const Touch &touch) {
					   // The clip node is tested with the same hit function as the node itself.
					   if (*busy >= 0 || !node.isVisible() || !hit(node, touch.current) || (clip && !hit(*clip, touch.current)))
						   return false;
					   *busy = touch.id;
					   func(node, TouchPhase::began, touch.current);
					   return true;
				   },
			   .moved = [&node, func](const Touch &touch) { func(node, TouchPhase::moved, touch.current); },
			   .ended = done,
			   .cancelled = done,
			   .swallow = swallow,
			   .priority = priority});
}

void addTouch(Node &node, TouchHandler func, bool swallow, const Ref<Node> &clip, HitTest hitFunc)
{
	listenToTouches(node, func, swallow, 0, clip, hitFunc);
}

void addTouchByPriority(Node &node, TouchHandler func, bool swallow, int priority)
{
	listenToTouches(node, func, swallow, priority, nullptr, {});
}

void delTouch(Node &node)
{
	// The stored id is set to 0 on the way, so a second call doesn't remove the same listener
	// again.
	if (auto touch = node.has<NodeTouch>())
		director().touches().remove(std::exchange(touch->listener, 0));
}

namespace {

// What bindNodeTouchEvent keeps of a touch.
class ClickTouch : public View {
public:
	using View::View;

	// bindNodeTouchEvent gives out a reference to this, so it is assigned anew for each touch and
	// never replaced by another object.
	TouchStatus status;

	// Replaces an earlier binding: the old listener and a running repeat must go first, or the
	// node would answer twice.
	void bind(NodeTouchParams given)
	{
		params = std::move(given);
		if (params.container)
			box = params.container->box();
		director().touches().remove(listener);
		node.unschedule(repeat); // a finger that rests there counts for nothing any more
		finger.reset();
		listener = director().touches().listen(node, {.began = [this](const Touch &touch) { return began(touch); },
													  .moved = [this](const Touch &touch) { move(touch); },
													  .ended = [this](const Touch &touch) { end(touch, true); },
													  .cancelled = [this](const Touch &touch) { end(touch, false); },
													  .swallow = params.swallows});
	}

private:
	// Further fingers are refused unless isMultiTouches is set, and then they are only reported.
	// The finger that may click must also lie in the container's box, lie in the node and pass
	// onTouchBegan.
	bool began(const Touch &touch)
	{
		if (!node.isShown() || (finger && !params.isMultiTouches))
			return false;
		// Told before the position is tested, so onTouch also hears of touches that are then
		// refused.
		tell(TouchPhase::began, touch.current);
		if (finger)
			return true; // a further one, which is only told of
		if ((box && !box->contains(params.container->getParent() ? params.container->getParent()->toNode(touch.current)
																 : touch.current)) ||
			!isPointInNode(node, touch.current) || (params.onTouchBegan && !params.onTouchBegan(touch.current)))
			return false;
		finger = touch.id;
		status = {touch.current};
		// The handle first stands for the delay and then for the repeating clicks, so that
		// unscheduling it stops whichever is pending. A finger that has moved too far by the end
		// of the delay starts no repeat.
		if (params.clickListener && params.interval > 0)
			repeat = node.after(params.intervalDelay, [this] {
				if (!status.isMoved)
					repeat = node.schedule(
						[this](double) {
							click(params.clickInner ? isPointInNode(node, status.began) : !status.isMoved, status.began);
						},
						params.interval);
			});
		return true;
	}
	void move(const Touch &touch)
	{
		tell(TouchPhase::moved, touch.current);
		if (finger != touch.id)
			return;
		Point way = touch.current - status.began;
		// Measured on each axis from where the touch began: with a moveDistance of 10, a way of 8,
		// 8 is still a click and 11, 0 is not. Once set it stays, even if the finger comes back.
		// With clickInner it is never set, as the place decides there.
		status.isMoved |= !params.clickInner && std::max(std::abs(way.x), std::abs(way.y)) > params.moveDistance;
		if (params.onTouchMoved)
			params.onTouchMoved(touch.current);
	}
	// A finger that is only reported ends after tell. For the clicking one, the repeat stops
	// before the last click is decided, so a held button clicks once more on lifting. A cancelled
	// touch gives no click.
	void end(const Touch &touch, bool isLifted)
	{
		tell(isLifted ? TouchPhase::ended : TouchPhase::cancelled, touch.current);
		if (finger != touch.id)
			return;
		node.unschedule(repeat);
		finger.reset();
		if (isLifted)
			click(params.clickInner ? isPointInNode(node, touch.current) : !status.isMoved, touch.current);
		if (auto &callback = isLifted ? params.onTouchEnded : params.onTouchCancelled)
			callback(touch.current);
		// Cleared last, so that the click listener and the callbacks can still read how the touch
		// went.
		status = {};
	}
	// A touch that no longer counts as a click also ends the repeat that called this. The sound
	// comes before the listener.
	void click(bool isClick, Point at)
	{
		if (!isClick) {
			node.unschedule(repeat);
		} else if (params.clickListener) {
			if (params.sound)
				params.sound();
			params.clickListener(node, at);
		}
	}
	void tell(TouchPhase phase, Point at)
	{
		if (params.onTouch)
			params.onTouch(phase, at);
	}

	NodeTouchParams params;
	// The container's box as it was when bind ran, in the space of the container's parent; began
	// converts the touch into that space.
	std::optional<Rect> box;
	TouchDispatcher::Id listener = 0;
	Scheduler::Handle repeat = 0;
	std::optional<int> finger; // that may click
};

} // namespace

TouchStatus &bindNodeTouchEvent(Node &node, NodeTouchParams params)
{
	auto *touch = node.as<ClickTouch>();
	touch->bind(std::move(params));
	return touch->status;
}

// Builds one listener for each phase from the same handler, which gets a table with the name of
// the phase and the world position. Only "moved" adds the previous position. The answer to "began"
// goes back to the dispatcher.
TouchDispatcher::Id transferTouchEvent2Handler(Node &target, std::function<bool(const Value &event)> onTouch_, bool swallows)
{
	auto tell = [onTouch_ = std::move(onTouch_)](const char *name) {
		return [onTouch_, name](const Touch &touch) {
			Value event = Value::table({{"name", name}, {"x", touch.current.x}, {"y", touch.current.y}});
			if (std::string_view(name) == "moved") {
				event.set("prevX", touch.previous.x);
				event.set("prevY", touch.previous.y);
			}
			return onTouch_(event);
		};
	};
	return director().touches().listen(target, {.began = tell("began"),
												.moved = tell("moved"),
												.ended = tell("ended"),
												.cancelled = tell("cancelled"),
												.swallow = swallows});
}

// The offset of an anchor from the lower left corner: {0.5, 1} in 200 by 100 is {100, 100}.
static Point corner(Size size, Point anchor)
{
	return {size.width * anchor.x, size.height * anchor.y};
}

Point convertOriginToAnchorEx(Point originPos, Point anchor, Size size)
{
	return originPos + corner(size, anchor);
}

// Works with the content size, in which the node's scale is not included; convertAnchorToOrigin is
// the reverse.
Point convertOriginToAnchor(Point originPos, const Node &node)
{
	return originPos + corner(node.getContentSize(), node.getAnchorPoint());
}

Point convertAnchorToOrigin(Point anchorPos, const Node &node)
{
	return anchorPos - corner(node.getContentSize(), node.getAnchorPoint());
}

// Goes by way of world coordinates; within one node the position comes back unchanged, without
// rounding.
Point switchSpacePos(const Node &targetNode, const Node &currentNode, Point pos)
{
	return &targetNode == &currentNode ? pos : targetNode.toNode(currentNode.toWorld(pos));
}

// For a node without a parent, world coordinates count as the parent's space.
static Point intoParent(const Node &node, Point world)
{
	return node.getParent() ? node.getParent()->toNode(world) : world;
}

// Joins the boxes of all descendants in the space of top's parent. Only the lower left corner is
// carried over; width and height stay those of the node's own box.
static void addBoxes(const Node &top, const Node &node, std::optional<Rect> &all)
{
	auto add = [&](const Node &one) {
		Rect box = one.box();
		// An empty box would stretch the result to its position. The children of such a node are
		// still visited.
		if (box.width == 0 || box.height == 0)
			return;
		Point at = one.getParent() ? intoParent(top, one.getParent()->toWorld({box.x, box.y})) : Point{box.x, box.y};
		box = {at.x, at.y, box.width, box.height};
		all = all ? all->unite(box) : box;
	};
	for (auto &child : node.getChildren()) {
		add(*child);
		addBoxes(top, *child, all);
	}
	// Children are added by the call for their parent, so top is left for the outermost call.
	if (&node == &top)
		add(top);
}

Rect calMaxBox(const Node &node)
{
	std::optional<Rect> all;
	addBoxes(node, node, all);
	return all.value_or(Rect());
}

// Goes down through first children until one has both a width and a height; their siblings are not
// tried. Null if the chain ends before that.
Ref<Node> findRealNode(const Ref<Node> &node)
{
	Ref<Node> real = node;
	while (real && (real->getContentSize().width == 0 || real->getContentSize().height == 0))
		real = real->getChildren().empty() ? nullptr : real->getChildren().front();
	return real;
}

// Describes the node by the box of its first node with a size. With the node at {100, 50} and an
// 80 by 40 box at {60, 30}, the anchor is {40 / 80, 20 / 40} = {0.5, 0.5}.
std::optional<VirtualNode> getVirtualNode(const Ref<Node> &node)
{
	Ref<Node> real = findRealNode(node);
	if (!real)
		return {};
	Rect box = real->box();
	Point at = real->getParent() ? intoParent(*node, real->getParent()->toWorld({box.x, box.y})) : Point{box.x, box.y};
	Point from = node->getPosition() - at;
	return VirtualNode{node->getPosition(), {from.x / box.width, from.y / box.height}, {box.width, box.height}};
}

// Centres the row in the parent of the first node, so the others should share that parent. Every
// anchor becomes the lower left corner, as x is a left edge.
void layoutHorizontal(const NodeList &nodes, double space)
{
	if (nodes.empty() || !nodes.front()->getParent())
		return;
	// Starts one gap below zero, since there is one gap fewer than nodes. Two nodes of 100 with a
	// space of 20 make 220; in a parent of 300 they stand at 40 and 160.
	double width = -space;
	for (auto &node : nodes)
		width += node->getContentSize().width + space;
	double x = (nodes.front()->getParent()->getContentSize().width - width) / 2;
	for (auto &node : nodes) {
		node->setAnchorPoint({0, 0});
		node->setPositionX(x);
		x += node->getContentSize().width + space;
	}
}

Point centerNode(const Ref<Node> &node)
{
	return node ? corner(node->getContentSize(), {0.5, 0.5}) : Point();
}

bool isPointInRect(const Rect &rect, Point point)
{
	return rect.contains(point);
}

bool isPointInNode(const Node &node, Point world)
{
	Rect box = node.box();
	return Rect{0, 0, box.width, box.height}.contains(node.toNode(world));
}

bool isNParentVisible(const Ref<Node> &node)
{
	Log::a(bool(node), "[fw.util_ex]", "isNParentVisible() invalid node");
	return node->isShown();
}

// Places the node at the named point of an area of that size, with the same point as its anchor.
// Without offsetY, the vertical offset follows from offsetX at corners and is 0 elsewhere: 10 at
// the upper left corner gives -10.
void alignNode(Node &node, Size size, int anchor, double offsetX, std::optional<double> offsetY)
{
	Point point = anchorPoint(anchor);
	// at a corner towards the inside, but for the upper right one
	double mirrored = point.x == 0.5 || point.y == 0.5                               ? 0
					  : anchor == Anchor::TOP_RIGHT || anchor == Anchor::BOTTOM_LEFT ? offsetX
																					 : -offsetX;
	// Qualified because the parameter of the same name hides the function.
	util::anchor(node, point);
	node.setPosition(corner(size, point) + Point{offsetX, offsetY.value_or(mirrored)});
}

// Brings the chosen point of the node onto the target without changing the node's own anchor. A
// node of 100 by 40 anchored in its middle, aligned by {0, 0} to {10, 10}, is set to {60, 30}.
void alignRelative(Node &node, const Rect &relative, Point anchor, std::optional<Point> relativeAnchor, Point offset)
{
	Point target =
		Point{relative.x, relative.y} + corner({relative.width, relative.height}, relativeAnchor.value_or(anchor)) + offset;
	node.setPosition(target + corner(node.getContentSize(), node.getAnchorPoint() - anchor));
}

// The target is found in the space of relativeNode's parent and converted only if the node has a
// different parent. It is then passed on as a rectangle without size, where each relative anchor
// means the same point.
void alignRelative(Node &node, const Node &relativeNode, Point anchor, std::optional<Point> relativeAnchor, Point offset)
{
	Size size = relativeNode.getContentSize();
	Point origin = convertAnchorToOrigin(relativeNode.getPosition(), relativeNode);
	Point target = origin + corner(size, relativeAnchor.value_or(anchor)) + offset;
	if (relativeNode.getParent() && relativeNode.getParent() != node.getParent())
		target = intoParent(node, relativeNode.getParent()->toWorld(target));
	alignRelative(node, Rect{target.x, target.y, 0, 0}, anchor);
}

void anchor(Node &node, Point point)
{
	node.setAnchorHonoured(true);
	node.setAnchorPoint(point);
}

// An unknown number leaves the node as it is, while anchorPoint alone would give the centre. The
// overloads differ by type: an int names a point, a bool switches the use of the anchor.
void anchor(Node &node, int named)
{
	if (membersOf<Anchor>().has(named))
		anchor(node, anchorPoint(named));
}

void anchor(Node &node, bool isUsed)
{
	node.setAnchorHonoured(isUsed);
}

// Touches only what the parameters contain. Position, tag, z-order and size are in place before
// the parent receives the view. The enable setting is ignored for a view that is not a widget.
void initView(Node &view, const ViewParams &params)
{
	if (params.anchor)
		anchor(view, *params.anchor);
	if (params.position)
		view.setPosition(*params.position);
	if (params.tag)
		view.setTag(*params.tag);
	if (params.zorder)
		view.setLocalZOrder(*params.zorder);
	if (params.size)
		view.setContentSize(*params.size);
	if (params.parent)
		params.parent->addChild(&view);
	if (params.visible)
		view.setVisible(*params.visible);
	if (auto widget = dynamic_cast<Widget *>(&view); widget && params.enable)
		widget->setEnabled(*params.enable);
	if (!params.name.empty())
		view.setName(params.name);
}

void autoFixScrollView(ScrollView &scrollView, bool bounceable)
{
	scrollView.jumpToTop();
	scrollView.setBounceEnabled(bounceable);
}

// A time of 0 calls fn before returning, and the 0 returned then is no handle to cancel.
Scheduler::Handle delayCall(const Owner &owner, std::function<void()> fn, double time)
{
	if (time != 0)
		return director().scheduler().after(owner, time, std::move(fn));
	fn();
	return 0;
}

// Calls back once per whole interval that fits into the time: 1 by 0.3 makes three calls, the
// third marked as last. Without a usable interval, or with one equal to the time, there is a
// single call; with preCallback it happens at once and no action is returned.
Ref<engine::Action> scheduleInDuration(Node &node, std::function<void(bool isLast, int index)> callback, double time,
									   double interval, bool preCallback)
{
	using namespace engine;
	if (interval <= 0 || time == interval) {
		if (!preCallback)
			return node.run(sequence({delay(time), call([callback] { callback(true, 1); })}));
		callback(true, 1);
		return nullptr;
	}
	// In floating point 0.3 / 0.1 falls just below 3 and would be cut to 2 without the small
	// addition. A time shorter than the interval still gives one call.
	int count = std::max(1, static_cast<int>(std::floor(time / interval + 1e-9))); // 0.3 by 0.1 is three
	// Shared, because the same step runs in each round and must go on counting.
	auto index = std::make_shared<int>(0);
	Ref<engine::Action> step = call([callback, count, index] {
		++*index;
		callback(*index == count, *index);
	});
	return node.run(
		repeat(count, sequence(preCallback ? std::vector{step, delay(interval)} : std::vector{delay(interval), step})));
}

} // namespace game::util
