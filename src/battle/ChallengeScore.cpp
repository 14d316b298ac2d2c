/*
 * Turns counts from one fight into points and a bar for each kind of deed. partOf takes the raw,
 * unbounded result of rawOf and makes it fit to show; total adds up the same rounded parts, so
 * that the sum matches them.
 */
#include "battle/ChallengeScore.h"

#include <algorithm>
#include <cmath>

namespace battle::ChallengeScore {

namespace {

double share(double part, double of)
{
	return of > 0 ? part / of : 0;
}

struct Raw {
	double points = 0, percent = 0;
	int64_t count = 0;
};

// The more of them, the less each one counts.
Raw specialGems(const Deeds &deeds, const Stage &stage)
{
	Raw raw;
	for (auto [number, base] :
		 {std::pair(deeds.specialNum.value_or(0), stage.baseSpGemNum), std::pair(deeds.spGemHp.value_or(0), stage.baseSpGemHp)})
		if (base > 0 && number > 0) {
			// A number equal to its base gives 2.5 / 2 x 1.2 = 1.5 times baseScore and fills the
			// bar; more adds ever less, staying below 3 times baseScore.
			raw.points += double(number) * 2.5 / (base + double(number)) * stage.baseScore * 1.2;
			raw.count += number;
		}
	raw.percent = share(raw.points, 1.5 * stage.baseScore) * 100;
	return raw;
}

Raw rawOf(int kind, const Deeds &deeds, const Stage &stage, bool isLost)
{
	double value = double(deeds.of(kind).value_or(0)), base = stage.baseScore;
	switch (kind) {
	case ENEMIES: return {base * value / 10000, value / 100};
	case TIME: {
		// A lost fight earns nothing here; within baseTime it is the full share, and 120 against a
		// baseTime of 60 gives 0.5.
		double speed = isLost ? 0 : value <= stage.baseTime ? 1 : stage.baseTime / value;
		return {2.5 * base * speed, 100 * speed};
	}
	case COMBO: return {value / 12 * base * 1.5, share(value, stage.comboMaxNum) * 100};
	case HEALTH: return {value / 10000 * base * 0.8, value / 100};
	case SPECIAL_GEMS: return specialGems(deeds, stage);
	case REVIVALS: return value <= 0 ? Raw{0, 100} : Raw{1.7 - 2 / (2 + value) * base, 0};
	}
	return {};
}

} // namespace

std::optional<int64_t> Deeds::of(int kind) const
{
	// In the order of Kind. spGemHp has no place, so special gems count only when specialNum is
	// there.
	const std::optional<int64_t> all[] = {enemyRatio, time, comboNum, healthRatio, specialNum, reviveNum};
	return kind >= 1 && kind <= kinds ? all[kind - 1] : std::nullopt;
}

Part partOf(int kind, const Deeds &deeds, const Stage &stage, bool isLost)
{
	if (!deeds.of(kind))
		return {};
	Raw raw = rawOf(kind, deeds, stage, isLost);
	return {int64_t(std::floor(raw.points)), std::clamp(raw.percent, 0.0, 100.0), raw.count};
}

int64_t total(const Deeds &deeds, const Stage &stage, bool isLost)
{
	int64_t sum = 0;
	for (int kind = 1; kind <= kinds; kind++)
		sum += partOf(kind, deeds, stage, isLost).points;
	return std::max<int64_t>(0, sum);
}

} // namespace battle::ChallengeScore
