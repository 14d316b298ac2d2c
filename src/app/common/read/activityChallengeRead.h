#pragma once

#include "app/common/ItemInfo.h"
#include "battle/ChallengeScore.h"

#include <string>
#include <vector>

// The ranked challenge: its chapters (rows of activity_challenge), levels 1 to 3 (ChallengeBattleLvEnum) and stages
// (challenge_section).
namespace game::activityChallengeRead {

Value getChapterCfg(int chapterID);              // nothing for an unknown one
std::string getChallengeView(int chapterID);     // the layout of its screen
std::string getChallengeItemNode(int chapterID); // and of its card
int getChapterUIType(int chapterID);             // 1: results bear its name
std::string getResultView(int chapterID); // what follows its battles: ActivityChallengeRewardResult, or the short ...RewardView
Value getChapterName(int chapterID);
int64_t getPlotST(int chapterID);                         // a story for either player at its beginning; 0: none
int64_t getPlotED(int chapterID);                         // and when a level has been won
std::vector<std::string> getNumBackground(int chapterID); // plates of stages: won, current, locked
Value getChapterElementDesc(int chapterID);               // [title, text], or nothing

std::vector<int> getSections(int chapterID, int level);
int getSectionIDByIndex(int chapterID, int level, int index);             // from 1; 0 beyond the last
std::pair<int64_t, int64_t> getChapterPowerRec(int chapterID, int level); // for heroes of that power
Value getChapterfieldEffect(int chapterID, int level);                    // [picture, text], or an empty list

struct RankReward {
	bool isPass = false; // for having won the level
	int rangeOrder = 0;
	std::vector<ItemInfo> rewards;
};
std::vector<RankReward> getRankRewardCfg(int chapterID, int level);
std::pair<int, int> getRankRangeBound(int group, int order); // from, to; -1: open

Value getSectionCfg(int sectionID);
int getSectionNum(int sectionID);
int getSectionDifficulty(int sectionID); // a text
Value getSectionTitle(int sectionID);    // "Hard - 3"
battle::ChallengeScore::Stage getScoring(int sectionID);

} // namespace game::activityChallengeRead
