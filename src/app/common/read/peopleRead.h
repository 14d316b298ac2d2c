#pragma once

#include "engine/base/Value.h"

#include <string>

// Those who come to the court beside the heroes. Unknown ids have nothing.

namespace game::beautyRead {
Value getBeautyCfgByPartnerID(int64_t partnerID); // {name, faction, rarity, avatar}
std::string getBeautyHeadL(int64_t partnerID);
} // namespace game::beautyRead

namespace game::prisonRead {
Value getPrisonerCfg(int64_t prisonerID); // {prisonerName, prisonerAvatar}; also of those on death row
std::string getPrisonerHeadL(int64_t prisonerID);
} // namespace game::prisonRead

namespace game::GuardRead {
Value getGuardBaseCfg(int64_t troopID); // {troopName, troopIcon, camp, rarity}
} // namespace game::GuardRead
