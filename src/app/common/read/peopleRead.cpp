#include "app/common/read/peopleRead.h"

#include "app/common/ConfigManager.h"
#include "app/common/read/resourceRead.h"

namespace game {

Value beautyRead::getBeautyCfgByPartnerID(int64_t partnerID) { return gConfig->getServerTable("partner")[Value(partnerID)]; }
std::string beautyRead::getBeautyHeadL(int64_t partnerID)
{
	return resourceRead::getAvatarHeadL(getBeautyCfgByPartnerID(partnerID)["avatar"].toInt());
}

Value prisonRead::getPrisonerCfg(int64_t prisonerID) { return gConfig->getServerTable("prisoner")[Value(prisonerID)]; }
std::string prisonRead::getPrisonerHeadL(int64_t prisonerID)
{
	return resourceRead::getAvatarHeadL(getPrisonerCfg(prisonerID)["prisonerAvatar"].toInt());
}

Value GuardRead::getGuardBaseCfg(int64_t troopID) { return gConfig->getServerTable("guard_base")[Value(troopID)]; }

} // namespace game
