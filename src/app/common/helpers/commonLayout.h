#pragma once

#include "engine/node/View.h"

// Keeps children in their places when their parent or one of them gets another size, for nodes that no Row, Column or Grid of a
// layout holds. Boxes know position, anchor, size and scale, but no rotation.
namespace game {

struct BoundBox {
	double left = 0, bottom = 0, right = 0, top = 0;
};
BoundBox ZadaDGetBoundBox(const Node &node, const Node *reference = nullptr); // in its parent's space, or in the reference's

void ZadaDSetNodeBottom(Node &node, double bottom);
void ZadaDSetNodeTop(Node &node, double top);
void ZadaDSetNodeLeft(Node &node, double left);
void ZadaDSetNodeRight(Node &node, double right);
void ZadaDSetNodeCenterX(Node &node, double x);
void ZadaDSetNodeCenterY(Node &node, double y);
void ZadaDCenterChild(Node &child); // in its parent
void ZadaDCenterChildY(Node &child);

// A chain keeps the gaps between neighbours. Its side is where it begins: from the "bottom" up, from the "left" to the right.
enum class ChainSide { bottom, top, left, right };
struct AnchoringLayout {
	NodeList nodes;
	std::vector<double> gaps; // each node's to the one before it
	ChainSide side;
};
AnchoringLayout ZadaDCreateAchoringLayout(NodeList nodes, ChainSide side, bool sort = false); // sort: as they stand now
AnchoringLayout ZadaDCreateAchoringLayoutForChildren(const Node &parent, ChainSide side, bool sort = false,
													 const std::vector<std::string> &names = {}); // none: all
void ZadaDLayout(const AnchoringLayout &layout); // a hidden node leaves its place to the next one

// Children by their names: a name is taken that one pattern of the first list finds and none of the second.
struct ChildNames {
	std::vector<std::string> includes, excludes = {};
};
bool ZadaDMatchExPatterns(const ChildNames &names, std::string_view name);
void ZadaDSaveAnchorInfo(Node &parent, const ChildNames &top, const ChildNames &centre = {}, const ChildNames &strech = {});
void ZadaDLayoutAchoredChildren(Node &parent); // as they were saved: their top edges, their way from the middle, their height

// A node has grown: its parent grows with it, and what stands above the node moves up.
void ZadaDStrechHeight(Node &node, double oldHeight);

} // namespace game
