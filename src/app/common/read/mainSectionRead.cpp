/*
 * Answers questions about campaign stages, mostly by fetching the stage's main_section row and
 * reading one field of it; nothing is kept between calls. Field effects and limits start
 * elsewhere, at the battle_section row of the same stage id, and follow the ids found there into
 * further tables. Outposts have a table of their own, section_post, keyed by stage id.
 */
#include "app/common/read/mainSectionRead.h"

#include "app/common/ConfigManager.h"
#include "app/common/things.h"
#include "app/constdef/SectionDef.h"

namespace game::mainSectionRead {

Value getCfg(int sectionID)
{
	return gConfig->getServerConfig("main_section", sectionID, true);
}
int getChapter(int sectionID)
{
	return getCfg(sectionID)["chapterID"].toInt();
}
int getNumber(int sectionID)
{
	return getCfg(sectionID)["sectionNum"].toInt();
}
int getName(int sectionID)
{
	return getCfg(sectionID)["name"].toInt();
}
int getType(int sectionID)
{
	return getCfg(sectionID)["elite"].toInt();
}
bool isRepeat(int sectionID)
{
	return getCfg(sectionID)["isRepeat"].toInt() != 0;
}
bool isAdvSection(int sectionID)
{
	return getCfg(sectionID)["isAdvanced"].toInt() != 0;
}
bool isStronghold(int sectionID)
{
	return getType(sectionID) == SectionDef::SectionType::STRONGHOLD;
}
int64_t getBattleBeforePlot(int sectionID)
{
	return getCfg(sectionID)["battleBeforePlot"].toWhole();
}
std::vector<ItemInfo> getRewardShow(int sectionID)
{
	return thingsOf(getCfg(sectionID)["rewardShow"]);
}
std::vector<ItemInfo> getFirstRewardShow(int sectionID)
{
	return thingsOf(getCfg(sectionID)["rewardFDShow"]);
}
int getRewardTokenNum(int sectionID)
{
	return getCfg(sectionID)["rewardTokenNum"].toInt();
}
std::vector<ItemInfo> getChallengeNeed(int sectionID)
{
	return thingsOf(getCfg(sectionID)["challengeNeed"]);
}
double getPowerLimit(int sectionID)
{
	return getCfg(sectionID)["powerLimit"].toReal();
}

// Waves are tried in their order, and the first one whose field_state row has a start skill
// decides. Lists count from 1, so at(1) takes the first entry of startSkill; further entries play
// no part.
Value getFieldEffect(int sectionID)
{
	for (const Value &wave : gConfig->getServerConfig("battle_section", sectionID, true)["waves"].items())
		if (Value skill = gConfig->getServerConfig("field_state", wave["fieldID"], true)["startSkill"].at(1))
			return gConfig->getServerConfig("skill_field", skill, true);
	return {};
}

// The battle_section row names an arrayLimitID, and the array_limit row of that id holds the text.
// Without a limit id the second table is not asked.
Value getLimitText(int sectionID)
{
	Value limitID = gConfig->getServerConfig("battle_section", sectionID, true)["arrayLimitID"];
	return limitID ? gConfig->getServerConfig("array_limit", limitID, true)["limitText"] : Value();
}

Value getPvpPostCfg(int sectionID)
{
	return gConfig->getServerTable("section_post")[sectionID];
}

// The ids are the table's keys, in the order in which entries() gives them; nothing sorts them
// here.
std::vector<int> getAllPostSectionID()
{
	std::vector<int> posts;
	for (auto [id, row] : gConfig->getServerTable("section_post").entries())
		posts.push_back(id.toInt());
	return posts;
}

} // namespace game::mainSectionRead
