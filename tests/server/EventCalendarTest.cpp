#include "engine/files/FileUtils.h"
#include "engine/files/Table.h"
#include "server/Calendar.h"

#include <gtest/gtest.h>

// Whoever comes, on whatever day, finds one of each kind that is fought in battles, open or announced.
TEST(EventCalendarTest, EveryDayHasAnEventOfEachKind)
{
	constexpr int64_t day = 86400, start = 1798027200, cycle = 28;
	engine::FileUtils files;
	const engine::Value rows = engine::readTable("tables/server/activity_config");
	for (const char *kind : {"CHAPTER", "RECRUIT_UP", "TOPIC_SEASON", "CHALLENGE", "ADVENTURE"})
		for (int64_t now = start; now < start + cycle * day; now += day) {
			bool isOn = false;
			for (const engine::Value &row : rows.items())
				if (auto run = row["type"] == engine::Value(kind) ? server::runAt(row, now) : std::nullopt)
					isOn |= run->begin <= now && now < run->end;
			EXPECT_TRUE(isOn) << kind << " on day " << (now - start) / day;
		}
}
