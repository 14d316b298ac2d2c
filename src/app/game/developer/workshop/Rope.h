#pragma once

#include "engine/base/Geometry.h"

#include <vector>

namespace game::developer {

using engine::Point;

// A rope of points that keep their distance to one another as far as a step allows. It hangs by its first one.
class Rope {
public:
	explicit Rope(const std::vector<Point> &points);
	void Simulate(double seconds);

	struct Knot {
		Point position, prevPosition;
		bool locked = false;
	};
	std::vector<Knot> points;

private:
	std::vector<double> lengths_; // of the sticks between them
};

} // namespace game::developer
