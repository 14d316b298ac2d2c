/*
 * Places nodes by the edges of their boxes instead of by their anchors. ZadaDGetBoundBox works out
 * the edges and the setters reverse that sum, so both must agree on anchor and scale. Two schemes
 * build on them, each with a step that measures and a later one that restores: chains record gaps
 * for ZadaDLayout, and ZadaDSaveAnchorInfo records offsets for ZadaDLayoutAchoredChildren. Measure
 * while the nodes still stand as designed, because the second step only reproduces what the first
 * one saw.
 */
#include "app/common/helpers/commonLayout.h"

#include "engine/base/Pattern.h"

namespace game {

namespace {

// Attached to the parent by ZadaDSaveAnchorInfo and looked up again at layout time. It holds
// references to the children, so a child added later takes no part until the parent is saved
// again.
struct AnchorInfo : View {
	using View::View;
	struct Child {
		Ref<Node> child;
		// Its meaning depends on the list: the y of the top edge, the distance of the child's
		// middle from the parent's, or the child's height minus the parent's.
		double value;
	};
	std::vector<Child> top, centre, strech;
};

Size shownSize(const Node &node)
{
	return {node.getContentSize().width * node.getScaleX(), node.getContentSize().height * node.getScaleY()};
}

} // namespace

BoundBox ZadaDGetBoundBox(const Node &node, const Node *reference)
{
	Size size = shownSize(node);
	// The anchor is a share of the scaled size: at x 50 with anchor 0.5 and width 40, the box runs
	// from 30 to 70.
	Point anchor = node.getAnchorPoint(), low = node.getPosition() - Point{anchor.x * size.width, anchor.y * size.height},
		  high = low + Point{size.width, size.height};
	// Corners start out in the parent's space, so they pass through world space only when another
	// node is the reference.
	if (reference && node.getParent() && reference != node.getParent()) {
		low = reference->toNode(node.getParent()->toWorld(low));
		high = reference->toNode(node.getParent()->toWorld(high));
	}
	return {low.x, low.y, high.x, high.y};
}

void ZadaDSetNodeBottom(Node &node, double bottom)
{
	node.setPositionY(bottom + node.getAnchorPoint().y * shownSize(node).height);
}
void ZadaDSetNodeTop(Node &node, double top)
{
	// The anchor lies (1 - anchor) of the height below the top: for top 100, anchor 0.5 and height
	// 40, y becomes 80.
	node.setPositionY(top + (node.getAnchorPoint().y - 1) * shownSize(node).height);
}
void ZadaDSetNodeLeft(Node &node, double left)
{
	node.setPositionX(left + node.getAnchorPoint().x * shownSize(node).width);
}
void ZadaDSetNodeRight(Node &node, double right)
{
	node.setPositionX(right + (node.getAnchorPoint().x - 1) * shownSize(node).width);
}
void ZadaDSetNodeCenterX(Node &node, double x)
{
	node.setPositionX(x + (node.getAnchorPoint().x - 0.5) * shownSize(node).width);
}
void ZadaDSetNodeCenterY(Node &node, double y)
{
	node.setPositionY(y + (node.getAnchorPoint().y - 0.5) * shownSize(node).height);
}

void ZadaDCenterChild(Node &child)
{
	if (const Node *parent = child.getParent())
		ZadaDSetNodeCenterX(child, parent->getContentSize().width / 2);
	ZadaDCenterChildY(child);
}

void ZadaDCenterChildY(Node &child)
{
	if (const Node *parent = child.getParent())
		ZadaDSetNodeCenterY(child, parent->getContentSize().height / 2);
}

// --- chains

AnchoringLayout ZadaDCreateAchoringLayout(NodeList nodes, ChainSide side, bool sort)
{
	// Stable, so nodes at the same coordinate keep the order in which they were given.
	if (sort)
		std::stable_sort(nodes.begin(), nodes.end(), [side](const Ref<Node> &a, const Ref<Node> &b) {
			switch (side) {
			case ChainSide::bottom: return a->getPositionY() < b->getPositionY();
			case ChainSide::top: return a->getPositionY() > b->getPositionY();
			case ChainSide::left: return a->getPositionX() < b->getPositionX();
			case ChainSide::right: return a->getPositionX() > b->getPositionX();
			}
			return false;
		});
	AnchoringLayout layout{std::move(nodes), {}, side};
	for (size_t i = 0; i < layout.nodes.size(); i++) {
		if (i == 0) {
			// The first node has no neighbour before it; the zero keeps gaps and nodes under the
			// same index.
			layout.gaps.push_back(0);
			continue;
		}
		// The neighbour may have another parent, so its box is taken in this node's space. Hidden
		// nodes are measured like visible ones.
		BoundBox before = ZadaDGetBoundBox(*layout.nodes[i - 1], layout.nodes[i]->getParent()),
				 box = ZadaDGetBoundBox(*layout.nodes[i]);
		// Gaps are signed differences to be added back later. From the top down, a neighbour
		// ending at 80 and a node starting at 70 give -10.
		layout.gaps.push_back(side == ChainSide::bottom ? box.bottom - before.top
							  : side == ChainSide::top  ? box.top - before.bottom
							  : side == ChainSide::left ? box.left - before.right
														: box.right - before.left);
	}
	return layout;
}

AnchoringLayout ZadaDCreateAchoringLayoutForChildren(const Node &parent, ChainSide side, bool sort,
													 const std::vector<std::string> &names)
{
	NodeList nodes = names.empty() ? parent.getChildren() : NodeList();
	// The order of the names becomes the order of the chain unless it is sorted; names without a
	// child are skipped.
	for (const std::string &name : names)
		if (auto child = parent.childByName(name))
			nodes.push_back(child);
	return ZadaDCreateAchoringLayout(std::move(nodes), side, sort);
}

void ZadaDLayout(const AnchoringLayout &layout)
{
	for (size_t i = 1; i < layout.nodes.size(); i++) {
		size_t last = i - 1;
		// Looks back for the nearest visible node but stops at the first, which holds the chain's
		// start even when hidden. With A, B, C and B hidden, C goes next to A at C's own gap.
		while (last > 0 && !layout.nodes[last]->isVisible())
			last--;
		Node &node = *layout.nodes[i];
		BoundBox before = ZadaDGetBoundBox(*layout.nodes[last], node.getParent());
		switch (layout.side) {
		case ChainSide::bottom: ZadaDSetNodeBottom(node, before.top + layout.gaps[i]); break;
		case ChainSide::top: ZadaDSetNodeTop(node, before.bottom + layout.gaps[i]); break;
		case ChainSide::left: ZadaDSetNodeLeft(node, before.right + layout.gaps[i]); break;
		case ChainSide::right: ZadaDSetNodeRight(node, before.left + layout.gaps[i]); break;
		}
	}
}

// --- anchored children

bool ZadaDMatchExPatterns(const ChildNames &names, std::string_view name)
{
	auto finds = [name](const std::string &pattern) { return findPattern(name, pattern).has_value(); };
	// An empty list of includes matches nothing, which is why the lists left at their default take
	// no children.
	return std::any_of(names.includes.begin(), names.includes.end(), finds) &&
		   std::none_of(names.excludes.begin(), names.excludes.end(), finds);
}

void ZadaDSaveAnchorInfo(Node &parent, const ChildNames &top, const ChildNames &centre, const ChildNames &strech)
{
	// Saving again replaces the earlier lists instead of adding to them.
	AnchorInfo &info = *parent.as<AnchorInfo>();
	info.top.clear();
	info.centre.clear();
	info.strech.clear();
	double height = parent.getContentSize().height;
	for (const Ref<Node> &child : parent.getChildren()) {
		BoundBox box = ZadaDGetBoundBox(*child);
		if (ZadaDMatchExPatterns(top, child->getName()))
			info.top.push_back({child, box.top});
		if (ZadaDMatchExPatterns(centre, child->getName()))
			info.centre.push_back({child, (box.top + box.bottom) / 2 - height / 2});
		if (ZadaDMatchExPatterns(strech, child->getName()))
			info.strech.push_back({child, child->getContentSize().height - height});
	}
}

void ZadaDLayoutAchoredChildren(Node &parent)
{
	const AnchorInfo *info = parent.has<AnchorInfo>();
	if (!info)
		return;
	double height = parent.getContentSize().height;
	// Heights come first because the two setters below read the size, and a child may be in
	// several lists. A child of 150 in a parent of 200 saved -50, so a parent of 300 makes it 250.
	for (auto &[child, more] : info->strech)
		child->setContentSize(child->getContentSize().width, height + more);
	// The top edge returns to the same y, counted from the parent's origin; it does not follow the
	// parent's upper edge.
	for (auto &[child, top] : info->top)
		ZadaDSetNodeTop(*child, top);
	for (auto &[child, offset] : info->centre)
		ZadaDSetNodeCenterY(*child, height / 2 + offset);
}

void ZadaDStrechHeight(Node &node, double oldHeight)
{
	Node *parent = node.getParent();
	if (!parent)
		return;
	// The node must already have its new size. A node that has shrunk gives a negative number,
	// which moves the others down and makes the parent smaller.
	double grown = node.getContentSize().height - oldHeight;
	// Compares the positions of anchors, not edges. The node itself and siblings at its exact
	// height stay where they are.
	for (const Ref<Node> &child : NodeList(parent->getChildren()))
		if (child->getPositionY() > node.getPositionY())
			child->setPositionY(child->getPositionY() + grown);
	parent->setContentSize(parent->getContentSize().width, parent->getContentSize().height + grown);
}

} // namespace game
