#pragma once

#include "engine/base/Geometry.h"

namespace game {

// How hard a fight is for the player's five strongest heroes: 1 very easy to 5 very hard, and the text that says so.
struct PowerGrade {
	int text = 0, grade = 0;
	Color color() const; // of that text on parchment, from green to red
};
PowerGrade ZadaDRecommendPowerDesc(double recommended);
PowerGrade ZadaDRecommendPowerDesc(double recommended, double power); // for a team of that power

} // namespace game
