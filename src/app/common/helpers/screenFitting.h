#pragma once

#include "app/common/helpers/rows.h"
#include "app/common/read/rechargeADRead.h"
#include "engine/node/View.h"

#include <cmath>
#include <numbers>

// More ways to place nodes by hand: by the screen's height, and rows in either order. Layouts align by themselves.
namespace game {

// By the marks of ZadaDNodeFitOffset: the root's children, or its layout's; "ySize" widens. Where the screen futureName has an
// advert bar, they fit below it, and root.has<BelowAdvert>() tells of it.
void ZadaDDeviceFitOffset(Node &root, const std::string &futureName = {});
struct BelowAdvert : View {
	using View::View;
	rechargeADRead::Advert isADShow;
};

// Higher, or further up, by what the screen is higher than the design; by the delta when it is given. inverse: the other way.
void ZadaDAdjustFitHeight(Node &node, bool inverse = false, std::optional<double> delta = {});
void ZadaDAdjustFitPos(Node &node, bool inverse = false, std::optional<double> delta = {});
void ZadaDAdjustFitHeightArray(const NodeList &nodes, bool inverse = false, std::optional<double> delta = {});
void ZadaDAdjustFitPosArray(const NodeList &nodes, bool inverse = false, std::optional<double> delta = {});

// The vertical field of view, in degrees, with which a camera sees half an angle of alpha (in radians) to either side.
inline double calcFovFitH(double alpha, double aspect)
{
	return 2 * std::atan(std::tan(alpha) / aspect) * 180 / std::numbers::pi;
}

// From an edge; with reverse the last node and its gap come first. The list itself stays.
void ZadaDAlignNodeArrayKeepOrder(double beginX, NodeList nodes, bool isRA, std::vector<double> gaps = {}, bool reverse = false);
// A node's right or left, upper or lower edge, as if its scale were 1.
double ZadaDGetNodeBeginX(const Node &node, bool isRA);
double ZadaDGetNodeBeginY(const Node &node, bool isDown);

} // namespace game
