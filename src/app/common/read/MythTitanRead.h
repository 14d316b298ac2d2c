#pragma once

#include "engine/base/Fields.h"

#include <optional>

// The rows of the titan event, by titan (MythTitanDef::CampType); 0 stands for a titan that nobody knows yet and has none.
namespace game::MythTitanRead {

struct Offset {
	double x = 0, y = 0;
	double scale = 100; // in percent
	FIELDS(x, y, scale)
};
std::string getMythBossThemeEnterScene(int titanID); // "": the usual one
Offset getMythBossThemeEnterSceneOffset(int titanID);
std::string getMythBossThemeNoticeView(int titanID);             // a layout; "": the usual one
std::vector<std::string> getMythBossThemeHardScene(int titanID); // a picture for each difficulty, or none
std::string getMythBossThemeBattleScene(int titanID);
int getMythBossThemeAvatar(int titanID);
Offset getMythBossThemeOffset(int titanID);

struct Boss {
	int groupID = 0; // of monster_state
	std::vector<int> skillActive, skillPassive;
	int heroCorrection = 10000, titanCorrection = 10000; // in ten-thousandths
	int fieldID = 0, elimWeight = 0, titanActivity = 0, hard = 0;
	FIELDS(groupID, skillActive, skillPassive, heroCorrection, titanCorrection, fieldID, elimWeight, titanActivity, hard)
};
std::optional<Boss> getBossActivityCfg(int titanID, int difficulty);

struct Grading {
	int grading = 0;
	Value name; // its text
	std::string border, pic;
	int64_t damage = 0;
	Value reward;        // a list of things
	int unlockTeam = 0;  // 0: none
	int rankingList = 0; // 1: from here on one has a place in the ranking
	FIELDS(grading, name, border, pic, damage, reward, unlockTeam, rankingList)
};
std::optional<Grading> getBossGradingActivityCfg(int titanID, int grading);
std::vector<Grading> getBossGradingActivityCfg(int titanID); // all, the lowest first
int getBossMaxGrading(int titanID);
int getPlayerCurGrading(int titanID, int64_t damage); // that this damage earns; the lowest one for too little
int getTeamUnlcok(int titanID, int team); // the grade that a team needs; one more than the highest for a team that doesn't exist

struct RankReward {
	int rangeOrder = 0, rangeLowerBound = 1, rangeUpperBound = -1; // -1: open
	Value rankDesc, rankReward;
	FIELDS(rangeOrder, rangeLowerBound, rangeUpperBound, rankDesc, rankReward)
	bool holds(int rank) const { return rank >= rangeLowerBound && (rangeUpperBound == -1 || rank <= rangeUpperBound); }
};
std::vector<RankReward> getRankRewardCfg(int titanID, int rankType);
inline std::vector<RankReward> getPersonalRankRewardCfg(int titanID)
{
	return getRankRewardCfg(titanID, 1);
}
inline std::vector<RankReward> getAllianceRankRewardCfg(int titanID)
{
	return getRankRewardCfg(titanID, 2);
}

// How a place is told: its number, or behind the last range with an end the share of all who have one.
struct ShownRank {
	std::string text;
	bool isPercent = false;
};
ShownRank countShowMyRank(int titanID, int rankType, int rank, int count);
Value shownRank(int titanID, int rankType, int rank, int count); // the same as a label takes it

} // namespace game::MythTitanRead
