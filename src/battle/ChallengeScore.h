#pragma once

#include "engine/base/Fields.h"

#include <array>

namespace battle {

// The points of a fight in the ranked challenge: both sides count them, so that what the player is shown is what he is ranked by.
namespace ChallengeScore {

enum Kind { ENEMIES = 1, TIME, COMBO, HEALTH, SPECIAL_GEMS, REVIVALS }; // in the order in which they are shown
inline constexpr int kinds = 6;

// What a fight was like. Missing: it wasn't counted. Shares are in ten-thousandths.
struct Deeds {
	std::optional<int64_t> enemyRatio, time, comboNum, healthRatio, specialNum, spGemHp, reviveNum;
	FIELDS(enemyRatio, time, comboNum, healthRatio, specialNum, spGemHp, reviveNum)
	std::optional<int64_t> of(int kind) const;
};

// A row of challenge_section.
struct Stage {
	double baseScore = 0, baseTime = 0, baseSpGemNum = 0, baseSpGemHp = 0, comboMaxNum = 0;
	FIELDS(baseScore, baseTime, baseSpGemNum, baseSpGemHp, comboMaxNum)
};

struct Part {
	int64_t points = 0;
	double percent = 0; // of the bar, 0 to 100
	int64_t count = 0;  // of special gems
};
Part partOf(int kind, const Deeds &deeds, const Stage &stage, bool isLost);
int64_t total(const Deeds &deeds, const Stage &stage, bool isLost); // never below 0

} // namespace ChallengeScore

} // namespace battle
