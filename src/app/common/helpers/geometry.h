#pragma once

#include "app/common/util/nodes.h"

// Angles, lines and shapes. Angles here turn counter-clockwise from the right; util::getAngle() turns like nodes do.
namespace game {

double ZadaDGetAngleByPos(Point p1, Point p2); // the way from p1 to p2 in degrees, -180 to 180
double VelDGetRadianByPos(Point p1, Point p2);
double VellGetAngleByVector(Point p1, Point p2, Point p3, Point p4); // from the way p1-p2 to the way p3-p4, in degrees

// From a node's space into another's.
inline Point ZadaDCoverToPoint(const Node &from, Point point, const Node &to)
{
	return util::switchSpacePos(to, from, point);
}

bool ZadaDIsPointInPolygonAll(Point point, const std::vector<Point> &polygon);      // its edge is inside
bool ZadaDRectIntersectsRect(const Rect &r1, const Rect &r2, bool borders = false); // borders: touching is enough
bool ZadaDIsLineOutRect(Point from, Point to, const Rect &rect);
std::vector<Point> ZadaDLineIntersectRect(Point from, Point to, const Rect &rect); // where it crosses: bottom, right, top, left

} // namespace game
