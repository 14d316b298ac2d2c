#pragma once

#include "app/common/ItemInfo.h"
#include "engine/base/Geometry.h"

#include <string>
#include <vector>

// Adventures: rows of adventure_chapter.
namespace game::adventureChapterRead {

Value getCfg(int chapterID);
Value getName(int chapterID);          // the screen's title
std::string getNameArt(int chapterID); // the board that it stands on
Point getNameOffset(int chapterID);
std::string getLineType(int chapterID); // the layout of its path
struct Companion {
	int avatarID = 101000197;
	double scale = 1;
	Point offset = {};
};
Companion getShowNPC(int chapterID);
std::string getBackground(int chapterID);
std::string getSkinID(int chapterID); // what dresses its button, a row of entry_effect; "": nothing of its own
int getAdventureStaminaMax(int chapterID);
int64_t getResetType(int chapterID);                             // the resource above the path
std::pair<std::string, std::string> getResetIcon(int chapterID); // of what is spent, and of what is left
int64_t getPlotOP(int chapterID);                                // stories for either player; 0: none
int64_t getPlotED(int chapterID);
std::pair<std::string, std::string> getNameFont(int chapterID); // of a stage's name, and of the next one's
std::vector<int> getSections(int chapterID);
int getSectionIndex(int chapterID, int sectionID); // from 1; 0: none of its

} // namespace game::adventureChapterRead

// Their stages: rows of adventure_section.
namespace game::adventureSectionRead {

Value getCfg(int sectionID);
int getChapter(int sectionID);
int getName(int sectionID);
bool isRepeat(int sectionID); // may be fought again
bool isStory(int sectionID);
std::vector<ItemInfo> getRewardFDShow(int sectionID);
std::vector<ItemInfo> getRewardRepeatShow(int sectionID);
ItemInfo getChallengeNeed(int sectionID);
int64_t getBattleBeforePlot(int sectionID); // a story for either player; 0: none
int64_t getPlotGroup(int sectionID);        // the guide of its first battle; 0: none

} // namespace game::adventureSectionRead
