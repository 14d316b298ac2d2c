#pragma once

#include "engine/base/Geometry.h"

#include <cstdint>
#include <vector>

namespace engine {

struct PhysicsMaterial {
	double density = 0.1, restitution = 0.5, friction = 0.5;
};

// One piece of a body: solid (circle, box, convex polygon) or a line that only has a thickness. Points count from where the
// body's node stands, and grow and turn with it.
struct PhysicsShape {
	static PhysicsShape circle(double radius, PhysicsMaterial material = {}, Point offset = {});
	static PhysicsShape box(Size size, PhysicsMaterial material = {}, Point offset = {});
	static PhysicsShape polygon(const std::vector<Point> &points, PhysicsMaterial material = {}, Point offset = {}); // their hull
	static PhysicsShape edgeSegment(Point from, Point to, PhysicsMaterial material = {}, double thickness = 0);
	static PhysicsShape edgeBox(Size size, PhysicsMaterial material = {}, double thickness = 0, Point offset = {});
	static PhysicsShape edgePolygon(std::vector<Point> points, PhysicsMaterial material = {}, double thickness = 0);
	static PhysicsShape edgeChain(std::vector<Point> points, PhysicsMaterial material = {}, double thickness = 0);

	enum class Kind : uint8_t { circle, polygon, edges };
	Kind kind = Kind::circle;
	std::vector<Point> points; // of a circle: its centre
	double radius = 0;         // of edges: half their thickness
	PhysicsMaterial material;
	int tag = 0;
};

// The convex polygon around points, counterclockwise. Fewer than three: they all lie on a line.
std::vector<Point> convexHull(std::vector<Point> points);

} // namespace engine
