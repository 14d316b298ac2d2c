/*
 * Hits a fresh rival once with a given damage and checks which segment it has reached, what is
 * left of it and how large it is. The cases lie around the segment borders, where a finite rival
 * and an endless one part ways.
 */
#include "battle/DuelPower.h"

#include <gtest/gtest.h>

using battle::DuelPower;

TEST(DuelPower, RunsThroughItsSegments)
{
	const std::vector<int64_t> segments{500, 800, 1200};
	struct {
		int64_t damage;
		DuelPower finite, endless;
	} cases[] = {{0, {1, 500, 500}, {1, 500, 500}},     {499, {1, 1, 500}, {1, 1, 500}},
				 {500, {2, 800, 800}, {2, 800, 800}},   {501, {2, 799, 800}, {2, 799, 800}},
				 {2499, {3, 1, 1200}, {3, 1, 1200}},    {2500, {3, 0, 1200}, {4, 1200, 1200}},
				 {2501, {3, 0, 1200}, {4, 1199, 1200}}, {6100, {3, 0, 1200}, {7, 1200, 1200}},
				 {6101, {3, 0, 1200}, {7, 1199, 1200}}, {999999999999, {3, 0, 1200}, {833333335, 901, 1200}}};
	for (auto &one : cases)
		for (bool isEndless : {false, true}) {
			DuelPower rival = DuelPower::fresh(segments);
			rival.hit(segments, isEndless, one.damage);
			const DuelPower &expected = isEndless ? one.endless : one.finite;
			EXPECT_EQ(rival.powerIdx, expected.powerIdx) << one.damage << isEndless;
			EXPECT_EQ(rival.leftPower, expected.leftPower) << one.damage << isEndless;
			EXPECT_EQ(rival.maxPower, expected.maxPower) << one.damage << isEndless;
		}
}

TEST(DuelPower, ALastSegmentWithoutPowerIsTheEndEvenOfAnEndlessRival)
{
	DuelPower rival = DuelPower::fresh({500, 0});
	// After the first segment 200 damage is left, which repeats of an empty segment could never
	// use up.
	rival.hit({500, 0}, true, 700);
	EXPECT_EQ(rival.powerIdx, 2);
	EXPECT_EQ(rival.leftPower, 0);
}
