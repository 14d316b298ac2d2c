#pragma once

#include "engine/base/Value.h"

#include <vector>

// Stages of the line game, rows of dog_section, and the groups that they stand in, of dog_chapter.
namespace game::miniGameDogRead {

using engine::Value;

Value getSectionCfg(int sectionID);  // nothing for an unknown one
int getSectionNum(int sectionID);    // its place among all, from 1; 0: there is none
std::vector<int> getSections();      // in the order in which they are played
int getNextSection(int sectionID);   // 0: it is the last
std::vector<Value> getSectionCfgs(); // each with its sectionID
Value getChapterCfg(int chapterID);

} // namespace game::miniGameDogRead
