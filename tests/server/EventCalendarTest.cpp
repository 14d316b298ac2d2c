#include "engine/files/FileUtils.h"
#include "engine/files/Table.h"
#include "server/Calendar.h"

#include <gtest/gtest.h>

#include <map>
#include <set>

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

// On which days a dungeon is open until midnight; those of the elements share a line of the plan.
TEST(EventCalendarTest, ThePlanOfTheWeekFollowsTheDungeons)
{
	constexpr int64_t day = 86400, elements = 5;
	engine::FileUtils files;
	const engine::Value chapters = engine::readTable("tables/server/activity_chapter"),
						plan = engine::readTable("tables/server/activity_time_circulation");
	std::map<int64_t, std::set<int64_t>> open;
	for (const engine::Value &row : engine::readTable("tables/server/activity_config").items())
		if (row["type"] == engine::Value("CHAPTER")) {
			int64_t kind = std::min(elements, chapters[row["chapterID"]]["type"].toWhole());
			int64_t begin = server::secondsOf(row["beginTime"]) + server::secondsOf(row["stage"].at(2));
			for (int64_t midnight = (begin / day + 1) * day; midnight <= server::secondsOf(row["endTime"]); midnight += day)
				open[kind].insert((midnight / day - 1) % 7 + 1);
		}
	for (auto &[kind, days] : open) {
		std::set<int64_t> told;
		for (const engine::Value &weekday : plan[engine::Value(kind)]["days"].items())
			told.insert(weekday.toWhole());
		EXPECT_EQ(told, days) << "line " << kind;
	}
}
