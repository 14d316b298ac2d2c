/*
 * Reads events from server tables: their chapters, stages, seasons, schedules and seats. A
 * schedule is tied to an event by a column of activity_config, so getScheduleActivityID searches
 * for it; from there one path follows the chain of chapters and another works out the weekly
 * opening. opening gives that moment in hours within a week, and getScheduleParam and
 * getScheduleTime split it into day and hour.
 */
#include "app/common/read/activityRead.h"

#include "app/common/ConfigManager.h"
#include "app/common/localized/i18n.h"
#include "app/common/things.h"
#include "engine/base/Fields.h"

namespace game {

namespace activityChapterRead {

Value getCfg(int chapterID)
{
	return gConfig->getServerConfig("activity_chapter", chapterID, true);
}

Value getTitle(int chapterID)
{
	Value row = getCfg(chapterID), name = i18nt(row["name"]);
	// level is a text's id, not a number to show; 0 leaves the name alone.
	return row["level"].toInt() ? i18nt(450138, {{"text1", name}, {"text2", i18nt(row["level"])}}) : name;
}

int getType(int chapterID)
{
	return getCfg(chapterID)["type"].toInt();
}
int getNextChapterID(int chapterID)
{
	return getCfg(chapterID)["nextID"].toInt();
}
std::vector<int> getSections(int chapterID)
{
	return engine::fromRecord<std::vector<int>>(getCfg(chapterID)["sections"]);
}
int getSectionIDByIndex(int chapterID, int index)
{
	return getCfg(chapterID)["sections"].at(index).toInt();
}

std::vector<int> getChapterIDsByScheduleID(int scheduleID)
{
	std::vector<int> chapters;
	int activityID = activityConfigRead::getScheduleActivityID(scheduleID);
	// The event names its first chapter and each chapter the next, until 0. The chain must never
	// lead back to an earlier chapter, or this wouldn't end.
	for (int id = gConfig->getServerConfig("activity_config", activityID, true)["chapterID"].toInt(); id;
		 id = getNextChapterID(id))
		chapters.push_back(id);
	return chapters;
}

} // namespace activityChapterRead

namespace activitySectionRead {

Value getCfg(int sectionID)
{
	return gConfig->getServerConfig("activity_section", sectionID, true);
}

std::vector<ItemInfo> getRewardShow(int sectionID)
{
	return thingsOf(getCfg(sectionID)["rewardShow"]);
}

bool isShowLimit(int sectionID)
{
	// Tests whether the column has any content, not whether it is true.
	return !getCfg(sectionID)["isHeroLimit"].empty();
}

} // namespace activitySectionRead

namespace activitySeasonRead {

static Value season(int activityID)
{
	return gConfig->getServerConfig("activity_season", activityID, true);
}
std::string getPrefabName(int activityID)
{
	return season(activityID)["prefabName"].toText();
}
std::string getSeasonView(int activityID)
{
	return season(activityID)["seasonView"].toText();
}
Value getTitle(int activityID)
{
	return season(activityID)["title"];
}
std::string getChosenScript(int activityID)
{
	return season(activityID)["chosenScript"].toText();
}
std::string getUnchosenScript(int activityID)
{
	return season(activityID)["unchosenScript"].toText();
}
std::vector<std::string> getNumBackground(int activityID)
{
	return engine::fromRecord<std::vector<std::string>>(season(activityID)["numBackground"]);
}
std::string getSeasonEntranceName(int activityID)
{
	return season(activityID)["entranceName"].toText();
}
std::vector<int> getChapters(int activityID)
{
	return engine::fromRecord<std::vector<int>>(season(activityID)["chapters"]);
}

} // namespace activitySeasonRead

namespace activityConfigRead {

int getScheduleActivityID(int scheduleID)
{
	// The first row with this schedule wins, so a schedule should belong to one event; 0 if there
	// is none.
	for (auto [id, row] : gConfig->getServerTable("activity_config").entries())
		if (row["schedule"] == scheduleID)
			return id.toInt();
	return 0;
}

// Hours after a week's Monday; the announcement comes first.
static int64_t opening(int scheduleID)
{
	constexpr int64_t week = 7 * 24;
	Value row = gConfig->getServerConfig("activity_config", getScheduleActivityID(scheduleID), true);
	// Digits gather in number until a letter closes it: d adds days as hours, h adds hours, any
	// other letter drops the number. "1d 8h" gives 24 + 8 = 32.
	auto hours = [](const std::string &time) { // "1d 8h"
		int64_t sum = 0, number = 0;
		for (char one : time) {
			if (one >= '0' && one <= '9')
				number = number * 10 + (one - '0');
			else if (one != ' ')
				sum += one == 'd' ? number * 24 : one == 'h' ? number : 0, number = 0;
		}
		return sum;
	};
	// The remainder brings a start in the following week back to its weekday: "6d 20h" and "1d"
	// make 164 + 24 = 188, and 188 % 168 = 20, Monday at 20.
	return (hours(row["beginTime"].toText()) + hours(row["stage"].at(2).toText())) % week;
}

int getScheduleParam(int scheduleID)
{
	// 0 is Monday and 6 Sunday: 80 hours give day 3, Thursday.
	return static_cast<int>(opening(scheduleID) / 24);
}
std::string getScheduleTime(int scheduleID)
{
	// The hour within that day, without a leading zero: 80 hours give "8:00:00".
	return std::to_string(opening(scheduleID) % 24) + ":00:00";
}

} // namespace activityConfigRead

namespace activitySeatRead {

int getSeat(int type)
{
	// The 1 is the fallback for a type whose seat isn't given.
	return gConfig->getServerConfig("activity_seat", type, true)["seat"].toInt(1);
}

} // namespace activitySeatRead

} // namespace game
