/*
 * Tests whether touches at a node arrive at the list, map or screen around it, and scrolls that
 * frame if they don't. The test walks the scene from the front to the back and sees what it meets
 * first. If scrolling is needed, the node's middle is brought to the view's middle, as far as the
 * content's edges allow.
 */
#include "app/game/commonView/lists/bringIntoView.h"

#include "app/common/ui/basePanel.h"
#include "app/game/commonView/lists/ScrollMap.h"
#include "engine/node/Director.h"
#include "engine/widget/ScrollView.h"

namespace game {

namespace {

// The list or map that can move the node, else its screen.
Node &boxOf(Node &target)
{
	Node *frame = &target;
	while (frame->getParent() && !dynamic_cast<ScrollView *>(frame) && !frame->has<ScrollMap>() && !frame->has<basePanel>())
		frame = frame->getParent();
	return *frame;
}

// What a touch there meets first: the frame, or a widget that lies over it.
const Node *foremost(const Node &node, Point world, const Node &frame)
{
	if (!node.isVisible() || (node.isClippingEnabled() && !node.hits(world)))
		return nullptr;
	// Asked before the children, so what lies inside the frame, the target too, doesn't count as
	// covering it.
	if (&node == &frame)
		return &node;
	auto &children = node.getChildren();
	for (auto child = children.rbegin(); child != children.rend(); ++child)
		if (auto found = foremost(**child, world, frame))
			return found;
	auto widget = dynamic_cast<const Widget *>(&node);
	// A widget that lets touches through, or is disabled, covers nothing.
	bool takes = widget && widget->isTouchEnabled() && widget->isSwallowTouches() && widget->isEnabled() && widget->hits(world);
	return takes ? widget : nullptr;
}

bool isWholeReachable(Node &target)
{
	// The middle and four points a tenth in from the edges; on a node of 200 by 100 the first
	// corner is at 20, 10.
	constexpr double shares[][2] = {{0.5, 0.5}, {0.1, 0.1}, {0.9, 0.1}, {0.1, 0.9}, {0.9, 0.9}};
	Size size = target.getContentSize();
	return std::ranges::all_of(shares, [&](auto &share) {
		return isReachable(target, target.toWorld({size.width * share[0], size.height * share[1]}));
	});
}

} // namespace

bool isReachable(Node &target, Point world)
{
	Size window = director().screen().size;
	const Node &frame = boxOf(target);
	return Rect{0, 0, window.width, window.height}.contains(world) && foremost(director().scene(), world, frame) == &frame;
}

void bringIntoView(Node &target)
{
	if (isWholeReachable(target))
		return;
	Size size = target.getContentSize();
	Point middle = target.toWorld({size.width / 2, size.height / 2});
	Node &frame = boxOf(target);
	if (auto map = frame.has<ScrollMap>())
		return map->scrollTo(map->contentContainer->toNode(middle), map->getContainerScale());
	auto list = dynamic_cast<ScrollView *>(&frame);
	if (!list)
		return;
	Size view = list->getContentSize(), content = list->getInnerContainerSize();
	// With a view 600 high, the container at -400 and the target at 750 in the view, it becomes
	// -850: the target moves down by 450, to 300.
	Point at = list->getInnerContainerPosition() + Point{view.width / 2, view.height / 2} - list->toNode(middle);
	// Otherwise a running scroll would go on from the new position.
	list->stopScroll();
	list->setInnerContainerPosition(
		{std::clamp(at.x, view.width - content.width, 0.0), std::clamp(at.y, view.height - content.height, 0.0)});
}

} // namespace game
