/*
 * Samples a Bezier curve by repeated blending (de Casteljau), working on a copy of the control
 * points for each sample.
 */
#include "app/common/math/BezierN.h"

#include "engine/base/Format.h"
#include "engine/base/Log.h"

namespace game::math {

std::vector<Vec3> BezierN::getPointList(int segmentNum) const
{
	for (const Vec3 &point : controllerPointList)
		log(format("controllerPointList = {x:%f, y:%f, z:%f}\n", {point.x, point.y, point.z}));

	std::vector<Vec3> result(std::max(segmentNum, 0));
	for (size_t j = 0; j < result.size(); j++) {
		// Four segments give t = 0, 0.25, 0.5 and 0.75. For zero or fewer the loop doesn't run, so
		// nothing is divided by 0.
		double t = static_cast<double>(j) / segmentNum;
		std::vector<Vec3> between = controllerPointList; // each pair drawn together, until one point is left
		for (size_t left = between.size(); left > 1; left--)
			for (size_t i = 0; i + 1 < left; i++)
				between[i].lerp(between[i + 1], t);
		if (!between.empty())
			result[j] = between.front();
	}
	return result;
}

} // namespace game::math
