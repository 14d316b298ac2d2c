#pragma once

#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

// Which way the language runs. Places that code sets by hand are given as for Arabic and Persian, and are
// turned about the middle of the parent in all others; layouts turn by themselves.
namespace game {

int ZadaDGetLayoutAlignment(); // gLayoutAlignmentTypeDef
bool VellDFIsRA();             // from right to left

// The width about whose middle places are turned: a node's parent's, a number, or the design's.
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
double placeAlong(double share, double width); // where a bar of that width ends that is filled so far: marks stand there
Point VellDFAP(Point anchor);
void VellDFTarget(Node &node, std::optional<double> width = {}, bool flip = false); // place, anchor and, with flip, the picture

HAlign VellDFLabelR();
HAlign VellDFLabelL();
double VellDFSign(double number);
std::string VellDFValueSuit(const std::string &value = "", const std::string &mark = "+"); // "5+", or "+5" from the right

// Marks that keep signs and numbers on their side in a text that runs from the right.
namespace TextDirectionMarkStr {
inline constexpr const char *ALM = "\u061C", *LRO = "\u202D";
}
std::string _p(const std::string &text);
std::string _q(const std::string &text);
std::string _pq(const std::string &text);

} // namespace game
