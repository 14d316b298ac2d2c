#include "app/common/helpers/geometry.h"

#include <numbers>

namespace game {

static double degrees(double radians)
{
	return radians * 180 / std::numbers::pi;
}
static double cross(Point a, Point b)
{
	return a.x * b.y - a.y * b.x;
}

double VelDGetRadianByPos(Point p1, Point p2)
{
	return std::atan2(p2.y - p1.y, p2.x - p1.x);
}
double ZadaDGetAngleByPos(Point p1, Point p2)
{
	return degrees(VelDGetRadianByPos(p1, p2));
}
double VellGetAngleByVector(Point p1, Point p2, Point p3, Point p4)
{
	return ZadaDGetAngleByPos(p3, p4) - ZadaDGetAngleByPos(p1, p2);
}

bool ZadaDIsPointInPolygonAll(Point p, const std::vector<Point> &polygon)
{
	bool isInside = false;
	for (size_t i = 0; i < polygon.size(); i++) {
		Point a = polygon[i], b = polygon[(i + polygon.size() - 1) % polygon.size()];
		if (cross(a - p, b - p) == 0 && Rect{a.x, a.y}.unite({b.x, b.y}).contains(p))
			return true;
		if ((a.y < p.y) != (b.y < p.y) && p.x < a.x + (p.y - a.y) * (b.x - a.x) / (b.y - a.y))
			isInside = !isInside;
	}
	return isInside;
}

bool ZadaDRectIntersectsRect(const Rect &r1, const Rect &r2, bool borders)
{
	double width = std::min(r1.right(), r2.right()) - std::max(r1.x, r2.x),
		   height = std::min(r1.top(), r2.top()) - std::max(r1.y, r2.y);
	return borders ? width >= 0 && height >= 0 : width > 0 && height > 0;
}

std::vector<Point> ZadaDLineIntersectRect(Point from, Point to, const Rect &rect)
{
	Point corners[] = {{rect.x, rect.y},
					   {rect.right(), rect.y},
					   {rect.right(), rect.top()},
					   {rect.x, rect.top()},
					   {rect.x, rect.y}},
		  way = to - from;
	std::vector<Point> crossings;
	for (int i = 0; i < 4; i++) {
		Point side = corners[i + 1] - corners[i], apart = corners[i] - from;
		double turn = cross(way, side), along = cross(apart, side) / turn, share = cross(apart, way) / turn;
		if (turn != 0 && along >= 0 && along <= 1 && share >= 0 && share <= 1)
			crossings.push_back(from + way * along);
	}
	return crossings;
}

bool ZadaDIsLineOutRect(Point from, Point to, const Rect &rect)
{
	return !rect.contains(from) && !rect.contains(to) && ZadaDLineIntersectRect(from, to, rect).empty();
}

} // namespace game
