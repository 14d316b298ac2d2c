#pragma once

#include "engine/base/Value.h"

#include <string>
#include <vector>

// Those who come to the court beside the heroes. Unknown ids have nothing.

// Partners. Each is man or woman (SexEnum), as the player likes; BeautyCtrl knows which.
namespace game::beautyRead {
Value getBeautyCfgByPartnerID(int64_t partnerID); // {partnerID, name, introduce, faction, rarity, clan, avatar}
std::vector<Value> getBeautys();                  // all of them
int getBeautyRarity(int64_t partnerID);
int getBeautyFaction(int64_t partnerID);
int getBeautyClan(int64_t partnerID);
Value getBeautyName(int64_t partnerID, int sex);      // its text's id
Value getBeautyAvatarCfg(int64_t partnerID, int sex); // {avatarID, headL, headS, halfBody...}
int getBeautyMaxLv(int rarity);                       // how close one can get
int64_t getInitialExpNeed(int rarity, int level);     // for the next step; 0 at the last
Value getClanCfg(int clan);                           // {name, icon, levels}
} // namespace game::beautyRead

namespace game::prisonRead {
Value getPrisonerCfg(int64_t prisonerID); // {prisonerName, prisonerAvatar}; also of those on death row
std::string getPrisonerHeadL(int64_t prisonerID);
bool getAnySectionPrisoner(int sectionID); // somebody is caught in that stage of the campaign
} // namespace game::prisonRead
