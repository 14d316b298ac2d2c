/*
 * Reads the visit tables through two helpers, one for whole tables and one for a row by its id.
 * Questions about an area's people start from the full list of characters, cut down to that area,
 * while those about events and partners go straight to their row. Lookups of a column pass through
 * a missing row and give its empty value.
 */
#include "app/common/read/visitRead.h"

#include "app/common/ConfigManager.h"
#include "app/common/read/peopleRead.h"
#include "app/constdef/VisitDef.h"

namespace game::visitRead {

static std::vector<Value> rowsOf(const char *table)
{
	std::vector<Value> rows;
	for (const Value &row : gConfig->getServerTable(table).items())
		rows.push_back(row);
	return rows;
}
static Value rowOf(const char *table, int64_t id)
{
	return gConfig->getServerTable(table)[Value(id)];
}

Value getVisitConfigCfg()
{
	// The settings are a single row, with the id 1.
	return rowOf("visit_config", 1);
}
int64_t getRecoveryTime()
{
	return getVisitConfigCfg()["recoveryTime"].toWhole();
}
std::vector<Value> getVisitActivityCfgs()
{
	return rowsOf("visit_activity");
}
Value getVisitActivityReward(int index)
{
	// The index is the row's id, not its place in the list of getVisitActivityCfgs().
	return rowOf("visit_activity", index)["reward"];
}
Value getTalkContent()
{
	return getVisitConfigCfg();
}
Value getClientAward()
{
	return getVisitConfigCfg()["clientAward"];
}

Value getAreaCfg(int areaID)
{
	return rowOf("visit_area", areaID);
}
int64_t getProsperityNeed(int areaID, int level)
{
	// The list begins with the need of level 0 and counts from 1, so coming from level 2 to 3
	// reads the third entry.
	return getAreaCfg(areaID)["upgradeProspetityPoint"].at(level + 1).toWhole();
}
std::vector<Value> visitCharacter()
{
	return rowsOf("visit_character");
}
std::vector<Value> getAreaCharacterCfg(int areaID)
{
	std::vector<Value> rows = visitCharacter();
	std::erase_if(rows, [areaID](const Value &row) { return row["areaID"] != areaID; });
	return rows;
}
std::vector<int64_t> getAreaPartners(int areaID)
{
	std::vector<int64_t> partners;
	// Characters of other types are skipped, even if they have a partnerID.
	for (const Value &row : getAreaCharacterCfg(areaID))
		if (row["characterType"] == int(VisitDef::CharacterType::PARTNER))
			partners.push_back(row["partnerID"].toWhole());
	return partners;
}
int partnerCharacterRoleImgeID(int areaID, int64_t partnerID, int sex)
{
	// A picture set for this area goes before the partner's usual avatar, and only the latter
	// depends on the sex.
	for (const Value &row : getAreaCharacterCfg(areaID))
		if (row["partnerID"] == partnerID && row["roleImgeID"])
			return row["roleImgeID"].at(1).toInt();
	return beautyRead::getBeautyAvatarCfg(partnerID, sex)["avatarID"].toInt();
}
int64_t getPartnerCharacterID(int areaID, int64_t partnerID)
{
	// The first row that fits wins, and unlike in getAreaPartners() its characterType isn't looked
	// at.
	for (const Value &row : getAreaCharacterCfg(areaID))
		if (row["partnerID"] == partnerID)
			return row["id"].toWhole();
	return 0;
}

Offset Offset::from(const Value &entry)
{
	// An entry [1, 120, 10, -5] is flipped, 1.2 times as large and moved by 10 and -5. A missing
	// scale is read as 100 percent, so that the figure doesn't shrink to nothing.
	return {entry.at(1) == 1, entry.at(2).toReal(100) / 100, entry.at(3).toReal(), entry.at(4).toReal()};
}
Offset getCharacterVisitOffset(int64_t characterID)
{
	return Offset::from(rowOf("visit_character", characterID)["offset"]);
}
Offset getCharacterVisitRewardOffset(int64_t characterID)
{
	return Offset::from(rowOf("visit_character", characterID)["rewardOffset"]);
}

Value getPartnerAreaEvent(int64_t partnerID)
{
	return rowOf("visit_partner", partnerID)["areaEvent"];
}
int64_t getPartnerFavorabilityNeed(int64_t partnerID)
{
	return rowOf("visit_partner", partnerID)["favorabilityNeed"].toWhole();
}

Value getEventCfg(int64_t eventID)
{
	return rowOf("visit_event", eventID);
}
int64_t getEventShowID(int64_t eventID)
{
	return getEventCfg(eventID)["showID"].toWhole();
}
int64_t getEventAwardExpPoint(int64_t eventID)
{
	return getEventCfg(eventID)["expPoint"].toWhole();
}
int64_t getEventPlotID(int64_t eventID)
{
	return getEventCfg(eventID)["plotID"].toWhole();
}
int64_t getEventFavorPlot(int64_t eventID, int64_t favor)
{
	// The keys are texts, and only an exact one counts: with a plot at "30", a favour of 30 finds
	// it and 31 doesn't.
	return getEventCfg(eventID)["favorPlot"][std::to_string(favor)].toWhole();
}

Value getVisitWantedCfg(int64_t tid)
{
	return rowOf("visit_wanted", tid);
}

} // namespace game::visitRead
