/*
 * Answers what a titan of the event looks like, how its fights are set up and what damage and
 * places earn, straight from server tables. Nothing is kept between calls. Rows are found by
 * composed numbers: the titan in front, the difficulty, grade or range in the last two digits.
 * Lists have no stored length: they are walked from 1 until a row is missing, so numbering must
 * have no gaps.
 */
#include "app/common/read/MythTitanRead.h"

#include "app/common/ConfigManager.h"
#include "app/common/localized/i18n.h"

#include <algorithm>

namespace game::MythTitanRead {

static Value theme(int titanID)
{
	return gConfig->getServerTable("titan_theme")[titanID];
}
static Offset offsetOf(const Value &place)
{
	return engine::fromRecord<Offset>(place);
}

std::string getMythBossThemeEnterScene(int titanID)
{
	return theme(titanID)["enterScene"].toText();
}
Offset getMythBossThemeEnterSceneOffset(int titanID)
{
	return offsetOf(theme(titanID)["enterSceneOffset"]);
}
std::string getMythBossThemeNoticeView(int titanID)
{
	return theme(titanID)["noticeView"].toText();
}
std::vector<std::string> getMythBossThemeHardScene(int titanID)
{
	return engine::fromRecord<std::vector<std::string>>(theme(titanID)["hardScene"]);
}
std::string getMythBossThemeBattleScene(int titanID)
{
	return theme(titanID)["battleScene"].toText();
}
int getMythBossThemeAvatar(int titanID)
{
	return theme(titanID)["avatar"].toInt();
}
Offset getMythBossThemeOffset(int titanID)
{
	return offsetOf(theme(titanID)["offset"]);
}

template <class Row> static std::optional<Row> rowOf(const char *table, int id)
{
	Value row = gConfig->getServerTable(table)[id];
	return row ? std::optional(engine::fromRecord<Row>(row)) : std::nullopt;
}

std::optional<Boss> getBossActivityCfg(int titanID, int difficulty)
{
	// Titan 3 at difficulty 2 is row 302.
	return rowOf<Boss>("titan_boss", titanID * 100 + difficulty);
}
std::optional<Grading> getBossGradingActivityCfg(int titanID, int grading)
{
	// The guard keeps the key among this titan's rows: for titan 3 a grade of -1 would give 299,
	// which lies in titan 2's range.
	return grading > 0 ? rowOf<Grading>("titan_grading", titanID * 100 + grading) : std::nullopt;
}

std::vector<Grading> getBossGradingActivityCfg(int titanID)
{
	std::vector<Grading> all;
	while (auto row = getBossGradingActivityCfg(titanID, int(all.size()) + 1))
		all.push_back(*row);
	return all;
}

static Value gradingRow(int titanID, int grading) // as the table has it
{
	return gConfig->getServerTable("titan_grading")[titanID * 100 + grading];
}

int getBossMaxGrading(int titanID)
{
	int highest = 0;
	while (gradingRow(titanID, highest + 1))
		highest++;
	return highest;
}

int getPlayerCurGrading(int titanID, int64_t damage)
{
	// Rows come lowest first and a later match overwrites an earlier one, so damage thresholds
	// must rise with the grade.
	int reached = 1;
	for (const Grading &row : getBossGradingActivityCfg(titanID))
		if (row.damage <= damage)
			reached = row.grading;
	return reached;
}

int getTeamUnlcok(int titanID, int team)
{
	if (team <= 1)
		return 0;
	// Stops at the first grade that unlocks the team or at the first missing row. With five
	// grades, a team named by none gives 6.
	int grading = 1;
	for (Value row = gradingRow(titanID, grading); row && row["unlockTeam"] != team; row = gradingRow(titanID, grading))
		grading++;
	return grading;
}

std::vector<RankReward> getRankRewardCfg(int titanID, int rankType)
{
	std::vector<RankReward> all;
	// Titan 2, rankType 1, third range: 2 * 1000 + 1 * 100 + 3 = row 2103.
	while (auto row = rowOf<RankReward>("titan_rank_reward", titanID * 1000 + rankType * 100 + int(all.size()) + 1))
		all.push_back(*row);
	return all;
}

ShownRank countShowMyRank(int titanID, int rankType, int rank, int count)
{
	int last = 0; // with a place of its own
	// An open range has -1 as its upper bound, which max ignores against 0.
	for (const RankReward &range : getRankRewardCfg(titanID, rankType))
		last = std::max(last, range.rangeUpperBound);
	if (rank <= last || count <= 0 || !last)
		return {std::to_string(rank)};
	// Rounds up, so nobody is told a better share than he has: place 151 of 1000 gives (15100 +
	// 999) / 1000 = 16. The clamp holds a rank beyond count at 100.
	return {std::to_string(std::clamp((rank * 100 + count - 1) / count, 1, 100)), true};
}

Value shownRank(int titanID, int rankType, int rank, int count)
{
	ShownRank shown = countShowMyRank(titanID, rankType, rank, count);
	return shown.isPercent ? i18nt(125033, {{"num", shown.text}}) : Value(shown.text);
}

} // namespace game::MythTitanRead
