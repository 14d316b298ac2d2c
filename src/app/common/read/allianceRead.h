#pragma once

#include "engine/base/Value.h"

#include <string>
#include <vector>

// What alliances may be like, and what their members may do.
namespace game::allianceRead {

Value rule(const char *name); // a column of alliance_variable: nameLimit, firstReward, consumeResCount...
inline int getNameLimit()
{
	return rule("nameLimit").toInt();
}
inline int getNameLowerLimit()
{
	return rule("nameLowerLimit").toInt();
}
inline int getDescLimit()
{
	return rule("descLimit").toInt();
}
inline int getNoticeLimit()
{
	return rule("noticeLimit").toInt();
}
inline int getTrophyLimit()
{
	return rule("trophyLimit").toInt();
}
inline int getMemberLimit()
{
	return rule("memberLimit").toInt();
}
// crystals that a new one costs
inline int64_t getConsumeResCount()
{
	return rule("consumeResCount").toWhole();
}
// seconds without a leader: until it is told, until he may be deposed
inline Value getImpeach()
{
	return rule("impeach");
}
// seconds until new members may take presents
inline int64_t getLimitTime()
{
	return rule("limitTime").toWhole();
}
inline Value getFirstRewardList()
{
	return rule("firstReward");
}
inline int getNPCAvatar()
{
	return rule("NPCAvatar").toInt();
}
inline Value getNPCName()
{
	return rule("NPCName");
}

// Badges: pictures of a ground and a sign, by their numbers.
std::string getFlag(int flagID);
std::string getPattern(int patternID);
std::vector<int> getFlagList();
std::vector<int> getPatternList();

struct Language {
	int id = 0;
	std::string language; // as alliances have it: "en"
	Value text;           // its name's id
};
std::vector<Language> getLanguageList();
std::string getLanguage(int id);
int getLanguageIDByName(const std::string &language); // 0: none of the list
Value getLanguageText(int id);
int getSystemLanguageID(); // the client's, or the first of the list

// position: an AlliancePositionEnum; permission: a PermissionEnum, for some of them over a member of the target position.
Value getRankName(int position);
bool hasPermission(int position, int permission, int targetPosition = 0);
bool hasPermissionByList(int position, const std::vector<int> &permissions, int targetPosition);

} // namespace game::allianceRead
