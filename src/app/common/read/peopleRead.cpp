/*
 * Looks up partners, their clans and intimacy steps, and prisoners, by id in the server's tables.
 * A partner's name and picture depend on the sex passed in, which selects an entry of the row's
 * looks. The pictures themselves come from resourceRead, by the avatar number found here.
 */
#include "app/common/read/peopleRead.h"

#include "app/common/ConfigManager.h"
#include "app/common/read/resourceRead.h"

namespace game {

Value beautyRead::getBeautyCfgByPartnerID(int64_t partnerID)
{
	return gConfig->getServerTable("partner")[Value(partnerID)];
}
std::vector<Value> beautyRead::getBeautys()
{
	std::vector<Value> rows;
	for (const Value &row : gConfig->getServerTable("partner").items())
		rows.push_back(row);
	return rows;
}
int beautyRead::getBeautyRarity(int64_t partnerID)
{
	return getBeautyCfgByPartnerID(partnerID)["rarity"].toInt();
}
int beautyRead::getBeautyFaction(int64_t partnerID)
{
	return getBeautyCfgByPartnerID(partnerID)["faction"].toInt();
}
int beautyRead::getBeautyClan(int64_t partnerID)
{
	return getBeautyCfgByPartnerID(partnerID)["clan"].toInt();
}
// The sex serves directly as the position in looks, so the order of the entries there must match
// the enum's values.
Value beautyRead::getBeautyName(int64_t partnerID, int sex)
{
	return getBeautyCfgByPartnerID(partnerID)["looks"].at(sex)["name"];
}
Value beautyRead::getBeautyAvatarCfg(int64_t partnerID, int sex)
{
	return resourceRead::getAvatarConfig(getBeautyCfgByPartnerID(partnerID)["looks"].at(sex)["avatar"].toInt());
}
// expNeed has one entry for each step upwards, so the highest level is one more than its size:
// four entries make five levels.
int beautyRead::getBeautyMaxLv(int rarity)
{
	return int(gConfig->getServerTable("partner_intimate")[rarity]["expNeed"].size()) + 1;
}
// The entry at a level is the price of leaving it: with four entries, level 4 has the last one and
// level 5 has none.
int64_t beautyRead::getInitialExpNeed(int rarity, int level)
{
	return gConfig->getServerTable("partner_intimate")[rarity]["expNeed"].at(level).toWhole();
}
Value beautyRead::getClanCfg(int clan)
{
	return gConfig->getServerTable("partner_clan")[clan];
}

Value prisonRead::getPrisonerCfg(int64_t prisonerID)
{
	return gConfig->getServerTable("prisoner")[Value(prisonerID)];
}
std::string prisonRead::getPrisonerHeadL(int64_t prisonerID)
{
	return resourceRead::getAvatarHeadL(getPrisonerCfg(prisonerID)["prisonerAvatar"].toInt());
}
// Prisoners are keyed by their own ids, so the stage has to be sought row by row; the first match
// ends the search.
bool prisonRead::getAnySectionPrisoner(int sectionID)
{
	for (const Value &row : gConfig->getServerTable("prisoner").items())
		if (row["sectionID"] == sectionID)
			return true;
	return false;
}

} // namespace game
