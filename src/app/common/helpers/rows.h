#pragma once

#include "engine/node/Node.h"
#include "engine/widget/ScrollView.h"

// Nodes in rows and columns by their edges, whatever their sizes, scales and anchors. utilAlign places equal things
// in grids; containers of layouts do both by themselves.
namespace game {

// After each node: the same gap, or one each.
struct Gaps {
	Gaps(double same = 0) : same_(same) {}
	Gaps(std::vector<double> each) : each_(std::move(each)) {}
	double after(size_t i) const { return each_.empty() ? same_ : i < each_.size() ? each_[i] : 0; }

private:
	double same_ = 0;
	std::vector<double> each_;
};

// From an edge; isRA: from the right one, leftwards. The result is the row's length with the gap after its end.
double ZadaDAlignNodeArrayOnBeginX(double beginX, const NodeList &nodes, bool isRA, const Gaps &gaps = {});
double ZadaDAlignNodeArray(const NodeList &nodes, bool isRA, const Gaps &gaps = {}); // from where the first one stands
double ZadaDAlignNodeArrayOnCenterX(double centerX, const NodeList &nodes, bool isRA, const Gaps &gaps = {});
// The same, moved when it would pass a limit at that side.
enum class LimitOn { left, right };
double ZadaDAlignNodeArrayOnBeginLimitX(double beginX, const NodeList &nodes, bool isRA, const Gaps &gaps, LimitOn side,
										double limit);
double ZadaDAlignNodeArrayOnLimitX(const NodeList &nodes, bool isRA, const Gaps &gaps, LimitOn side, double limit);
double ZadaDAlignNodeArrayOnBeginY(double beginY, const NodeList &nodes, bool isDown, const Gaps &gaps = {});
double ZadaDAlignNodeArrayV(const NodeList &nodes, bool isDown, const Gaps &gaps = {});
// Each in the middle of an equal share.
void ZadaDAlignHNodesOnCenterX(const NodeList &nodes, double x, double totalWidth, bool isRA = false);
// "left" or "right" from where the first one stands, as the language runs; "center": as ZadaDToCenter does with their parent.
void ZadaDAllTypesAlignNodeArray(const NodeList &nodes, std::string_view direction, const Gaps &gaps = {});
void ZadaDAlignPos(const Node &reference, Point point, Node &node); // the node comes to that point of the other's space

// The visible children, about the node's origin; the result is their length with a gap after each.
double ZadaDToCenter(Node &node, double gap = 10, bool reverse = false);
double ZadaDToVerticalCenter(Node &node, double gap = 10);
// All children in a grid about the origin. From the right, with a short last row in the middle or by the columns; or from
// the left.
enum class GridFrom { left, rightCentred, right };
void VellDautoSortPos(Node &node, int perRow = 4, GridFrom from = GridFrom::rightCentred, std::optional<Size> cell = {});

// Whether the finger is, or was, within what a list shows: what has been scrolled away can't be tapped.
bool ZadaDIsNodeVisibleOnScroll(const Widget &widget, const Ref<ScrollView> &scroll, TouchPhase phase = TouchPhase::ended);
bool ZadaDIsPosInScroll(Point world, const Node &scroll);

// By the marks in a node's name, such as "Top_Size_bg", from a design of 960 points to the screen's height: "Size" grows,
// "Top" keeps its distance to the top, "Center" its share of the height, "Tile" repeats its picture.
void ZadaDNodeFitOffset(Node &node);
void fitByMarks(Node &node, double delta); // to a height that is so much more than the design's
void ZadaDNodeRootFitOffset(Node &root);   // its children
double ZadaDGetDeltaFitHeight();

} // namespace game
