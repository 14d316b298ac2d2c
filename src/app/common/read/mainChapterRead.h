#pragma once

#include "engine/base/Geometry.h"
#include "engine/base/Value.h"

#include <vector>

// Chapters of the campaign: rows of main_chapter.
namespace game::mainChapterRead {

Value getCfg(int chapterID);                        // nothing for an unknown one
std::vector<int> getChaptersByWorld(int world);     // in the order in which they are played
std::vector<int> getSectionPrg(int chapterID);      // its stages, in their order
int getNextSectionEx(int chapterID, int sectionID); // 0: it is the last

int getChapterWorld(int chapterID);
int getChapterNumber(int chapterID);
int getChapterName(int chapterID); // a text's id
bool isToBeContinued(int chapterID);
int64_t getPlotOpenID(int chapterID);               // a story for either player, told when the chapter opens; 0: none
Value getProgressReward(int chapterID);             // [[stages won, [any, things]]]
double getPassZoom(int chapterID, double fallback); // of the whole map, 1 is 100 percent
double getSectionTimes(int chapterID);
Color getPassedLineColor(int chapterID);   // of the way to a stage that has been reached
Color getUnpassedLineColor(int chapterID); // and to one that is still ahead

Value getRewardTokenType(int chapterID); // [kind, id] of what first victories bring; nothing for none
int getAdvancedBySection(int sectionID); // 0: none
int getSectionByAdvanced(int advancedSectionID);

} // namespace game::mainChapterRead
