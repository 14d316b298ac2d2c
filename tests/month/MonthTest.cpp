/*
 * Plays simulated days from a seed and checks the record of each evening, then gives made-up
 * evenings to the function that looks for complaints. Played days must be free of complaints and
 * repeatable; the made-up ones must bring exactly the complaint that was planted.
 */
#include "month/Month.h"

#include "server/ResourceEnum.h"
#include "support/TempFolder.h"

#include <gtest/gtest.h>

namespace {

using month::Evening;

std::string play(int seed, int days)
{
	test::TempFolder folder;
	month::Month month(month::habits().front(), seed);
	std::string table;
	for (int day = 1; day <= days; day++) {
		const Evening &evening = month.playDay();
		EXPECT_GT(evening.deeds.fights + evening.deeds.repeats, 0);
		EXPECT_FALSE(evening.deeds.isEndless);
		// The evening before has the index day - 2, as day 1 lies at 0; the first day is measured
		// against 0.
		EXPECT_GT(evening.power, day > 1 ? month.evenings()[size_t(day) - 2].power : 0);
		table += lineOf(evening, {evening});
	}
	EXPECT_EQ(complaints(month.evenings()), std::vector<std::string>());
	return table;
}

TEST(MonthTest, EqualSeedsGiveEqualDays)
{
	std::string table = play(1, 2);
	EXPECT_EQ(table, play(1, 2));
	// One day with another seed must already differ from the first day of the table.
	EXPECT_FALSE(table.starts_with(play(2, 1)));
}

// A fortnight in which something is wrong from the eighth day on.
TEST(MonthTest, TellsWhatALordWouldComplainOf)
{
	struct Case {
		const char *complaint;
		std::function<void(Evening &)> change;
	};
	const Case cases[] = {
		{"day 8 to 14: nothing to strive for", [](Evening &one) { one.next = ""; }},
		{"day 8 to 14: no step forward; 5 GOLD more",
		 [](Evening &one) { one.level = 7, one.power = 700, one.next = "5 GOLD more"; }},
		{"day 8 to 14: he can play without end", [](Evening &one) { one.deeds.isEndless = true; }},
		{"day 8 to 14: levels give back 60 of the 100 stamina that repeated stages cost",
		 [](Evening &one) { one.deeds = {.repeats = 20, .staminaOfLevels = 60, .staminaOfRepeats = 100}; }},
		{"day 8 to 14: 1500 gold lie there, more than a fortnight brings",
		 [](Evening &one) { one.flows[server::ResourceTypeEnum::GOLD].left = 1500; }},
		{"hero 7 came twice", [](Evening &one) { one.twice = {7}; }},
	};
	for (const Case &one : cases) {
		std::vector<Evening> evenings;
		for (int day = 1; day <= 14; day++) {
			// Level and power rise daily and every resource has the same modest flow, so an
			// unchanged fortnight gives no cause for complaint.
			Evening &evening = evenings.emplace_back(Evening{.day = day, .level = day, .power = 100 * day, .next = "a stage"});
			for (int kind = 1; kind <= 9; kind++)
				evening.flows[kind] = {100, 100, 50};
			if (day > 7)
				one.change(evening);
		}
		// Seven bad days make one line and not seven, and no second complaint comes along with it.
		EXPECT_EQ(month::complaints(evenings), std::vector<std::string>{one.complaint});
		// The first seven evenings were left unchanged, so the complaint must vanish with the
		// rest.
		evenings.resize(7);
		EXPECT_EQ(month::complaints(evenings), std::vector<std::string>());
	}
}

} // namespace
