#pragma once

#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

// The direction of the language. Code that places nodes by hand gives their places as for Arabic and Persian, which run from the
// right; for all other languages these functions mirror them within the parent. Layouts need none of this.
namespace game {

int ZadaDGetLayoutAlignment(); // gLayoutAlignmentTypeDef
bool VellDFIsRA();             // from right to left

// The width within which places are mirrored: a number, or that of the node's parent. By default it is the design's.
struct MirrorWidth {
	MirrorWidth(double width = 640) : value(width) {}
	MirrorWidth(const Node &node);
	double value;
};
Point VellDFPoint(Point point, MirrorWidth reference = {});
inline Point VellDFPoint(double x, double y, MirrorWidth reference = {})
{
	return VellDFPoint({x, y}, reference);
}
double VellDFPosX(double x, MirrorWidth reference = {});
double placeAlong(double share, double width); // the x where a bar of that width ends when it is filled to that share, 0 to 1
Point VellDFAP(Point anchor);
void VellDFTarget(Node &node, std::optional<double> width = {}, bool flip = false); // mirrors place, anchor and (flip) picture

HAlign VellDFLabelR();
HAlign VellDFLabelL();
double VellDFSign(double number);
std::string VellDFValueSuit(const std::string &value = "", const std::string &mark = "+"); // "5+"; "+5" for Arabic and Persian

// Marks that keep signs and numbers on their side in a text that runs from the right.
namespace TextDirectionMarkStr {
inline constexpr const char *ALM = "\u061C", *LRO = "\u202D";
}
std::string _p(const std::string &text);
std::string _q(const std::string &text);
std::string _pq(const std::string &text);

} // namespace game
