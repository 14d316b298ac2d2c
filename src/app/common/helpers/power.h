#pragma once

namespace game {

// How hard a fight is for the player's five strongest heroes: 1 very easy to 5 very hard, and the text that says so.
struct PowerGrade {
	int text = 0, grade = 0;
};
PowerGrade ZadaDRecommendPowerDesc(double recommended);
PowerGrade ZadaDRecommendPowerDesc(double recommended, double power); // for a team of that power

} // namespace game
