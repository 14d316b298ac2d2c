#pragma once

#include "app/common/math/Vec.h"

namespace game::math {

// A curve from its first point to its last, pulled towards those between: two make a line, four a cubic one.
class BezierN {
public:
	explicit BezierN(std::vector<Vec3> points) : controllerPointList(std::move(points)) {}
	// So many points along the curve. The last control point isn't among them, so that the next curve may follow.
	std::vector<Vec3> getPointList(int segmentNum) const;

	std::vector<Vec3> controllerPointList;
};

} // namespace game::math
