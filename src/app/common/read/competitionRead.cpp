/*
 * Answers questions about the trophy ladder from competition_rank, competition_progress and the
 * one row of competition_variable. Single ranks are looked up by ID, while places and the rank for
 * a number of trophies are found by walking all the rows in table order.
 */
#include "app/common/read/competitionRead.h"

#include "app/common/ConfigManager.h"
#include "app/common/localized/i18n.h"

namespace game::competitionRead {

static std::vector<Value> rows(const char *table)
{
	std::vector<Value> all;
	for (const Value &row : gConfig->getServerTable(table).items())
		all.push_back(row);
	return all;
}

std::vector<Value> rank_getAllRankCfgs()
{
	return rows("competition_rank");
}
int rank_getMaxRankID()
{
	// The number of rows serves as the highest ID, which holds as long as the IDs run from 1
	// without gaps.
	return int(rank_getAllRankCfgs().size());
}

int rank_getIndex(int rankID)
{
	int index = 0;
	// The index is raised before the comparison, so the first row is 1; 0 is left for an unknown
	// rank.
	for (const Value &row : rank_getAllRankCfgs())
		if (++index; row["rankID"] == rankID)
			return index;
	return 0;
}

int rank_getCurrentStage(int64_t trophyNum)
{
	// The last row whose lower bound is reached wins, so the rows must rise. With bounds 0, 100
	// and 200, 150 trophies give the second rank. Fewer trophies than the first bound still give
	// the first rank, and an empty table gives 0.
	int rankID = 0;
	for (const Value &row : rank_getAllRankCfgs())
		if (!rankID || trophyNum >= row["cupRange"].at(1).toWhole())
			rankID = row["rankID"].toInt();
	return rankID;
}

Value rank_getCfg(int rankID)
{
	return gConfig->getServerConfig("competition_rank", rankID, true);
}
std::string rank_getRankIcon(int rankID)
{
	return rank_getCfg(rankID)["rankIcon"].toText();
}
Value rank_getRankName(int rankID)
{
	return i18nt(rank_getCfg(rankID)["rankName"]);
}
Value rank_getBoxName(int rankID)
{
	return i18nt(rank_getCfg(rankID)["boxName"]);
}
Value rank_getBoxReward(int rankID)
{
	return rank_getCfg(rankID)["boxReward"];
}

std::pair<int64_t, int64_t> rank_getRankCupRangeMinMax(int rankID)
{
	Value range = rank_getCfg(rankID)["cupRange"];
	return {range.at(1).toWhole(), range.at(2).toWhole()};
}

std::vector<std::string> getRankBoxImg(int rankID)
{
	std::vector<std::string> pictures;
	for (const Value &picture : rank_getCfg(rankID)["boxImg"].items())
		pictures.push_back(picture.toText());
	// Callers can count on exactly three pictures: missing ones become "", surplus ones are
	// dropped.
	pictures.resize(3);
	return pictures;
}

std::vector<Value> progress_getAllCfgs()
{
	return rows("competition_progress");
}

Value variable(const char *name)
{
	return gConfig->getServerConfig("competition_variable", 1, true)[name];
}

Need variable_competitionNeed()
{
	// The column is a list of costs, of which the first is used, as [type, id, count].
	Value need = variable("competitionNeed").at(1);
	return {need.at(1).toInt(), need.at(2).toWhole(), need.at(3).toWhole()};
}

} // namespace game::competitionRead
