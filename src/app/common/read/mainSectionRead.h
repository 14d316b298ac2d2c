#pragma once

#include "app/common/ItemInfo.h"

#include <vector>

// Stages of the campaign: rows of main_section.
namespace game::mainSectionRead {

Value getCfg(int sectionID); // nothing for an unknown one
int getChapter(int sectionID);
int getNumber(int sectionID); // within its chapter
int getName(int sectionID);   // a text's id
int getType(int sectionID);   // SectionDef::SectionType
bool isRepeat(int sectionID); // may be fought again once it is won
bool isAdvSection(int sectionID);
bool isStronghold(int sectionID);
int64_t getBattleBeforePlot(int sectionID); // a story for either player, told before the first battle; 0: none

std::vector<ItemInfo> getRewardShow(int sectionID);      // what a victory brings
std::vector<ItemInfo> getFirstRewardShow(int sectionID); // and what the first one does
int getRewardTokenNum(int sectionID);                    // of the chapter's token, for the first victory
std::vector<ItemInfo> getChallengeNeed(int sectionID);   // what a battle costs, the stamina first
Value getFieldEffect(int sectionID);                     // what lies on its battlefield: {showIcon, name, showText}, or nothing
double getPowerLimit(int sectionID);                     // which the party must have; 0: any
Value getLimitText(int sectionID);                       // whom the stage bars, a text's id; nothing: nobody

// Outposts: whose lord pays taxes to whoever holds them. {taxAdd, harvestAdd} in percent, duelID: a rival holds it, else another
// lord.
Value getPvpPostCfg(int sectionID);
std::vector<int> getAllPostSectionID();

} // namespace game::mainSectionRead
