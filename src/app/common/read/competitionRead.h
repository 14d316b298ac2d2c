#pragma once

#include "engine/base/Value.h"

#include <vector>

// The trophy ladder's rows: ranks, boxes, and the numbers of its rules.
namespace game::competitionRead {

int rank_getMaxRankID();
std::vector<Value> rank_getAllRankCfgs();    // by rank id, from the lowest
int rank_getIndex(int rankID);               // its place among them, from 1
int rank_getCurrentStage(int64_t trophyNum); // the rank to which so many trophies belong
Value rank_getCfg(int rankID);               // {rankID, rankName, rankIcon, rematchCost, roundLimit...}
std::string rank_getRankIcon(int rankID);    // a picture
Value rank_getRankName(int rankID);          // a deferred text
std::pair<int64_t, int64_t> rank_getRankCupRangeMinMax(int rankID);
Value rank_getBoxName(int rankID);
Value rank_getBoxReward(int rankID);                // a list of [type, id, count]
std::vector<std::string> getRankBoxImg(int rankID); // closed, full, open

std::vector<Value> progress_getAllCfgs(); // {boxID, gameNeedNum}

Value variable(const char *name);
struct Need {
	int type = 0;
	int64_t id = 0, count = 0;
};
Need variable_competitionNeed(); // what a fight costs

} // namespace game::competitionRead
