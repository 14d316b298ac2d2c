/*
 * Grades a fight by the ratio of the team's power to the recommended one.
 */
#include "app/common/helpers/power.h"

#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"

namespace game {

PowerGrade ZadaDRecommendPowerDesc(double recommended)
{
	return ZadaDRecommendPowerDesc(recommended, ctrl<heroCtrl>().getHeroTopFiveTotalPower());
}

PowerGrade ZadaDRecommendPowerDesc(double recommended, double power)
{
	constexpr int firstText = 727001;
	constexpr double bounds[] = {1.25, 1.1, 0.85, 0.7};
	int grade = 1;
	// Counts the bounds that the ratio doesn't exceed: 900 against 1000 is 0.9, within two, so
	// grade 3. Without a recommended power, it is 1, or 5 for no power.
	for (double bound : bounds)
		grade += recommended > 0 ? power / recommended <= bound : power <= 0;
	return {firstText + grade - 1, grade};
}

Color PowerGrade::color() const
{
	constexpr Color colors[] = {{31, 102, 30}, {31, 102, 30}, {126, 76, 10}, {164, 52, 12}, {179, 30, 30}};
	return colors[grade - 1];
}

} // namespace game
