/*
 * Makes the shapes that bodies consist of, as plain points with a radius and a material. Solid
 * ones hold a centre or a convex outline; the edge makers all go through edges(), which closes the
 * line where needed. Nothing here knows the solver, so sizes stay in points.
 */
#include "engine/physics/PhysicsShape.h"

#include <algorithm>

namespace engine {

static std::vector<Point> corners(Size size, Point offset)
{
	// Counterclockwise with y upwards: a size of 4 by 2 gives (-2,-1), (2,-1), (2,1), (-2,1).
	double x = size.width / 2, y = size.height / 2;
	return {offset + Point{-x, -y}, offset + Point{x, -y}, offset + Point{x, y}, offset + Point{-x, y}};
}

static PhysicsShape edges(std::vector<Point> points, PhysicsMaterial material, double thickness, bool closed)
{
	// Four corners become five points and so four segments. With two points, closing would only
	// repeat the one segment.
	if (closed && points.size() > 2)
		points.push_back(points.front());
	return {PhysicsShape::Kind::edges, std::move(points), thickness / 2, material};
}

PhysicsShape PhysicsShape::circle(double radius, PhysicsMaterial material, Point offset)
{
	return {Kind::circle, {offset}, radius, material};
}

PhysicsShape PhysicsShape::box(Size size, PhysicsMaterial material, Point offset)
{
	return {Kind::polygon, corners(size, offset), 0, material};
}

PhysicsShape PhysicsShape::polygon(const std::vector<Point> &points, PhysicsMaterial material, Point offset)
{
	std::vector<Point> hull = convexHull(points);
	for (Point &point : hull)
		point = point + offset;
	return {Kind::polygon, std::move(hull), 0, material};
}

PhysicsShape PhysicsShape::edgeSegment(Point from, Point to, PhysicsMaterial material, double thickness)
{
	return edges({from, to}, material, thickness, false);
}

PhysicsShape PhysicsShape::edgeBox(Size size, PhysicsMaterial material, double thickness, Point offset)
{
	return edges(corners(size, offset), material, thickness, true);
}

PhysicsShape PhysicsShape::edgePolygon(std::vector<Point> points, PhysicsMaterial material, double thickness)
{
	return edges(std::move(points), material, thickness, true);
}

PhysicsShape PhysicsShape::edgeChain(std::vector<Point> points, PhysicsMaterial material, double thickness)
{
	return edges(std::move(points), material, thickness, false);
}

std::vector<Point> convexHull(std::vector<Point> points)
{
	std::sort(points.begin(), points.end(), [](Point a, Point b) { return a.x != b.x ? a.x < b.x : a.y < b.y; });
	points.erase(std::unique(points.begin(), points.end()), points.end());
	if (points.size() < 3)
		return points;
	// Points on a straight side don't count as a turn and drop out: of (0,0), (1,0), (2,0) only
	// the two ends are left.
	auto turnsLeft = [](Point a, Point b, Point c) { return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x) > 1e-9; };
	std::vector<Point> hull;
	for (int half = 0; half < 2; half++) { // the lower edge from left to right, then the upper one back
		size_t from = hull.size();
		for (Point point : points) {
			// The limit from + 2 keeps the second half from removing corners that the first has
			// settled.
			while (hull.size() >= from + 2 && !turnsLeft(hull[hull.size() - 2], hull.back(), point))
				hull.pop_back();
			hull.push_back(point);
		}
		hull.pop_back(); // the other half begins with it
		std::reverse(points.begin(), points.end());
	}
	return hull;
}

} // namespace engine
