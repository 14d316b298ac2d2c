/*
 * Reads duel rivals and duel rules from the server configuration, afresh at each call. Lists with
 * an entry for each segment count from 1, and powerIdx is fitted to them in different ways:
 * ofSegment() keeps it within the column's own list, seenSegment() caps it at the number of
 * duelPower entries, and rival_get_duelReward() uses it unchanged.
 */
#include "app/common/read/DuelRead.h"

#include "app/common/ConfigManager.h"
#include "app/common/localized/i18n.h"
#include "engine/base/Fields.h"
#include "server/BattleEnum.h"

namespace game::DuelRead {

static Value ofSegment(int duelID, const char *column, int64_t powerIdx)
{
	Value list = rival_getCfg(duelID)[column];
	// In a list of three, 0 reads entry 1 and 5 reads entry 3. The inner max keeps the upper bound
	// at 1 for an empty list, since std::clamp is undefined when its bounds cross.
	return list.at(std::clamp<int64_t>(powerIdx, 1, std::max<int64_t>(int64_t(list.size()), 1)));
}

// Behind an endless rival's last segment he looks as he did in it.
static int64_t seenSegment(int duelID, int64_t powerIdx)
{
	// With four powers, index 9 becomes 4. There is no lower bound here.
	return std::min(powerIdx, int64_t(rival_get_duelPower(duelID).size()));
}

Value rival_getCfg(int duelID)
{
	return gConfig->getServerConfig("duel_rival", duelID, true);
}
int rival_get_duelType(int duelID)
{
	return rival_getCfg(duelID)["duelType"].toInt();
}
std::vector<int64_t> rival_get_duelPower(int duelID)
{
	return engine::fromRecord<std::vector<int64_t>>(rival_getCfg(duelID)["duelPower"]);
}
bool rival_get_isEndless(int duelID)
{
	return rival_getCfg(duelID)["isEndless"].toInt() == 1;
}
Value rival_get_duelReward(int duelID, int64_t powerIdx)
{
	return rival_getCfg(duelID)["duelReward"].at(powerIdx);
}
int rival_get_duelAvatar(int duelID, int64_t powerIdx)
{
	return ofSegment(duelID, "duelAvatar", powerIdx).toInt();
}
Value rival_get_duelName(int duelID, int64_t powerIdx)
{
	return i18nt(ofSegment(duelID, "duelName", powerIdx));
}
std::string rival_get_duelNamePic(int duelID, int64_t powerIdx)
{
	std::string text = rival_getCfg(duelID)["duelNamePic"].at(seenSegment(duelID, powerIdx)).toText();
	// An empty entry means no picture and is not looked up as a text key.
	return text.empty() ? "" : i18n(text);
}
static AvatarFix avatarFix(int duelID, const char *column, int64_t powerIdx)
{
	Value fix = rival_getCfg(duelID)[column].at(seenSegment(duelID, powerIdx));
	return {fix.at(1).toReal(1), {fix.at(2).toReal(), fix.at(3).toReal()}};
}
AvatarFix rival_get_duelAvatarFix(int duelID, int64_t powerIdx)
{
	return avatarFix(duelID, "duelAvatarFix", powerIdx);
}
AvatarFix rival_get_mainAvatarFix(int duelID, int64_t powerIdx)
{
	return avatarFix(duelID, "mainAvatarFix", powerIdx);
}
Frames rival_get_frames(int duelID)
{
	int type = rival_get_duelType(duelID);
	// Stays empty for other duel types, and both borders are then read from an empty value.
	Value row;
	if (type == DuelEnum::ALLIANCE)
		row = gConfig->getServerConfig("alliance_duel_rival", duelID, true);
	else if (type == DuelEnum::ACTIVITY || type == DuelEnum::NEWBIE)
		row = gConfig->getServerConfig("activity_duel", duelID, true);
	return {row["rivalHeadBorder"].toText(), row["bloodBorder"].toText()};
}
int rival_get_duelFaction(int duelID, int64_t powerIdx)
{
	return ofSegment(duelID, "duelFaction", powerIdx).toInt();
}
int64_t rival_get_duelScene(int duelID)
{
	return rival_getCfg(duelID)["duelScene"].toWhole();
}

std::string Misc_getPowerBarSpriteFrameName(int64_t powerIdx)
{
	constexpr const char *bars[] = {"progressbar_4", "progressbar_2", "progressbar_5",
									"progressbar_3", "progressbar_6", "progressbar_1"};
	// The six bars repeat, so 1 and 7 both give progressbar_4. The max comes before the cast, as a
	// negative number would turn into a huge index.
	return bars[size_t(std::max<int64_t>(powerIdx - 1, 0)) % std::size(bars)];
}

Value getSectionDuel(int sectionID)
{
	Value post = gConfig->getServerTable("section_post")[sectionID];
	return post["duelID"] ? post : Value();
}

Value getReviveCost(int reviveCount)
{
	Value rules = gConfig->getServerConfig("duel_variable", 1, true);
	// reviveCount starts at 0 and the costs at 1, so the first revive reads entry 1. Once the
	// limit is reached the result is empty, not a cost of 0.
	return reviveCount < rules["duelReviveCount"].toInt() ? rules["duelReviveCost"].at(reviveCount + 1) : Value();
}

} // namespace game::DuelRead
