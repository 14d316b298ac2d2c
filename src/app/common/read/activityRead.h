#pragma once

#include "app/common/ItemInfo.h"

#include <string>
#include <vector>

// Chapters of events and their stages: rows of activity_chapter.
namespace game::activityChapterRead {

Value getCfg(int chapterID);         // nothing for an unknown one
Value getTitle(int chapterID);       // a deferred text: its name, with the level if it has one
int getType(int chapterID);          // its kind, which has a place on the events' map
int getNextChapterID(int chapterID); // the same, harder; 0: none
std::vector<int> getSections(int chapterID);
int getSectionIDByIndex(int chapterID, int index); // from 1; 0: none
std::vector<int>
getChapterIDsByScheduleID(int scheduleID); // all that follow one another, the easiest first; empty: no such schedule

} // namespace game::activityChapterRead

// Stages of events: rows of activity_section.
namespace game::activitySectionRead {

Value getCfg(int sectionID);
std::vector<ItemInfo> getRewardShow(int sectionID);
bool isShowLimit(int sectionID); // not everybody may fight there

} // namespace game::activitySectionRead

// Seasons, by their event: rows of activity_season.
namespace game::activitySeasonRead {

std::string getPrefabName(int activityID); // its card's layout; "": it has none
std::string getSeasonView(int activityID); // its screen's
Value getTitle(int activityID);
std::string getChosenScript(int activityID); // font models of its levels' names
std::string getUnchosenScript(int activityID);
std::vector<std::string> getNumBackground(int activityID); // plates of stages: won, current, locked
std::string getSeasonEntranceName(int activityID);
std::vector<int> getChapters(int activityID); // by level

} // namespace game::activitySeasonRead

// The plan of the week, out of the calendar: rows of activity_config with a "schedule".
namespace game::activityConfigRead {

int getScheduleParam(int scheduleID);        // days after Monday
std::string getScheduleTime(int scheduleID); // when it opens, UTC: "8:00:00"
int getScheduleActivityID(int scheduleID);   // 0: no such schedule

} // namespace game::activityConfigRead

namespace game::activitySeatRead {

int getSeat(int type); // 1 for an unknown kind

} // namespace game::activitySeatRead
