#pragma once

#include "engine/base/Geometry.h"

// The six things for which the ranked challenge gives points, as its screens show them.
namespace game::ActivityChallengeSectionDef {

struct Criterion {
	Point recordPos;  // of its cell on the stage's screen
	Point recordPos1; // and on the result's
	int titleName;
	const char *iconName;
	const char *scoreDescType; // its value's key in the battle's bonus record
};
inline constexpr Criterion criteria[] = {
	{{-180, -18}, {-200, 0}, 781044, "icon_battlechapter_19.png", "enemyRatio"},
	{{0, -18}, {0, 0}, 781045, "icon_battlechapter_23.png", "time"},
	{{180, -18}, {200, 0}, 781046, "icon_battlechapter_21.png", "comboNum"},
	{{-180, -230}, {-200, -230}, 781047, "icon_battlechapter_22.png", "healthRatio"},
	{{0, -230}, {0, -230}, 141139, "icon_battlechapter_24.png", "specialNum"},
	{{180, -230}, {200, -230}, 781048, "icon_battlechapter_20.png", "reviveNum"},
};

} // namespace game::ActivityChallengeSectionDef
