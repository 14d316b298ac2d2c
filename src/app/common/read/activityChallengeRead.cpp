/*
 * Reads the ranked challenge from three server tables: chapters, stages and ranges of places. A
 * chapter's row holds its looks and a list of levels; levelCfg picks a level, and its sections
 * lead to the stages' own rows. Rewards of a level name a range only by its order, while the
 * bounds stand apart in challenge_rank. Nothing is kept here, so a call reads the current table.
 */
#include "app/common/read/activityChallengeRead.h"

#include "app/common/ConfigManager.h"
#include "app/common/localized/i18n.h"
#include "app/common/things.h"

namespace game::activityChallengeRead {

static Value levelCfg(int chapterID, int level)
{
	// Lists count from 1, so levels 1 to 3 are used as they are.
	return getChapterCfg(chapterID)["levels"].at(level);
}

Value getChapterCfg(int chapterID)
{
	return gConfig->getServerConfig("activity_challenge", chapterID, true);
}
std::string getChallengeView(int chapterID)
{
	return getChapterCfg(chapterID)["view"].toText();
}
std::string getChallengeItemNode(int chapterID)
{
	return getChapterCfg(chapterID)["item"].toText();
}
int getChapterUIType(int chapterID)
{
	return getChapterCfg(chapterID)["uiType"].toInt();
}
std::string getResultView(int chapterID)
{
	Value view = getChapterCfg(chapterID)["resultView"];
	// A chapter that names no view gets the usual result screen.
	return view ? view.toText() : "ActivityChallengeRewardResult";
}
Value getChapterName(int chapterID)
{
	return getChapterCfg(chapterID)["name"];
}
int64_t getPlotST(int chapterID)
{
	return getChapterCfg(chapterID)["plotST"].toWhole();
}
int64_t getPlotED(int chapterID)
{
	return getChapterCfg(chapterID)["plotED"].toWhole();
}
std::vector<std::string> getNumBackground(int chapterID)
{
	return engine::fromRecord<std::vector<std::string>>(getChapterCfg(chapterID)["numBackground"]);
}
Value getChapterElementDesc(int chapterID)
{
	return getChapterCfg(chapterID)["elementDesc"];
}

std::vector<int> getSections(int chapterID, int level)
{
	return engine::fromRecord<std::vector<int>>(levelCfg(chapterID, level)["sections"]);
}
int getSectionIDByIndex(int chapterID, int level, int index)
{
	// An index behind the last stage gives 0, which callers can take as the end of the level.
	return levelCfg(chapterID, level)["sections"].at(index).toInt();
}

std::pair<int64_t, int64_t> getChapterPowerRec(int chapterID, int level)
{
	// A pair [from, to]; both bounds are read by place, so their order in the table matters.
	Value range = levelCfg(chapterID, level)["powerRec"];
	return {range.at(1).toWhole(), range.at(2).toWhole()};
}

Value getChapterfieldEffect(int chapterID, int level)
{
	return levelCfg(chapterID, level)["fieldEffect"];
}

std::vector<RankReward> getRankRewardCfg(int chapterID, int level)
{
	std::vector<RankReward> all;
	// Keeps the table's order. The reward for passing the level is in the same list as those for
	// places, told apart by isPass alone.
	for (const Value &row : levelCfg(chapterID, level)["rankReward"].items())
		all.push_back(
			{.isPass = row["isPass"].toBool(), .rangeOrder = row["rangeOrder"].toInt(), .rewards = thingsOf(row["rewards"])});
	return all;
}

std::pair<int, int> getRankRangeBound(int group, int order)
{
	// group is the row of challenge_rank and order the place in its ranges, from 1.
	Value range = gConfig->getServerConfig("challenge_rank", group, true)["ranges"].at(order);
	return {range.at(1).toInt(), range.at(2).toInt()};
}

Value getSectionCfg(int sectionID)
{
	return gConfig->getServerConfig("challenge_section", sectionID, true);
}
int getSectionNum(int sectionID)
{
	return getSectionCfg(sectionID)["num"].toInt();
}
int getSectionDifficulty(int sectionID)
{
	return getSectionCfg(sectionID)["difficulty"].toInt();
}
Value getSectionTitle(int sectionID)
{
	// The difficulty is itself a text's id, so it goes through i18nt before it is put into the
	// title; the number goes in as it is.
	return i18nt(781118, {{"level", i18nt(getSectionDifficulty(sectionID))}, {"num", getSectionNum(sectionID)}});
}
battle::ChallengeScore::Stage getScoring(int sectionID)
{
	// The stage's own row is turned into the scoring rules, so columns of challenge_section feed
	// the battle's score directly.
	return engine::fromRecord<battle::ChallengeScore::Stage>(getSectionCfg(sectionID));
}

} // namespace game::activityChallengeRead
