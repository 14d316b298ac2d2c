#pragma once

#include "engine/base/Value.h"

#include <vector>

// Visits to the city: its areas, who is met there, what happens. Unknown ids have nothing.
namespace game::visitRead {

Value getVisitConfigCfg();                 // {expend: what a visit costs, staminaMax...}
int64_t getRecoveryTime();                 // seconds for a point of stamina
std::vector<Value> getVisitActivityCfgs(); // the week's boxes, {needPoint, reward}; the last one asks for most
Value getVisitActivityReward(int index);   // counts from 1
Value getTalkContent();                    // {notEnoughText, fullText, normalText}: texts' ids
Value getClientAward();                    // what visits may bring

Value getAreaCfg(int areaID);                     // {nameID, senceRes, iconBuild, lvLimit, upgradeProspetityPoint...}
int64_t getProsperityNeed(int areaID, int level); // to come from that level to the next
std::vector<Value> visitCharacter();              // all of them, by id
std::vector<Value> getAreaCharacterCfg(int areaID);
std::vector<int64_t> getAreaPartners(int areaID);
int partnerCharacterRoleImgeID(int areaID, int64_t partnerID, int sex); // an avatar
int64_t getPartnerCharacterID(int areaID, int64_t partnerID);           // 0: never met there

struct Offset {
	bool isFlipped = false;
	double scale = 1, x = 0, y = 0;
	static Offset from(const Value &entry); // [flip, scale in percent, x, y]; what is missing changes nothing
};
Offset getCharacterVisitOffset(int64_t characterID);       // on its card
Offset getCharacterVisitRewardOffset(int64_t characterID); // where it gives its presents

Value getPartnerAreaEvent(int64_t partnerID); // [[area, event]...]: where one can be sent
int64_t getPartnerFavorabilityNeed(int64_t partnerID);

Value getEventCfg(int64_t eventID);      // {eventType, awardTitle, awardText, awardDialogue, awardRole}
int64_t getEventShowID(int64_t eventID); // the character
int64_t getEventAwardExpPoint(int64_t eventID);
int64_t getEventPlotID(int64_t eventID);                   // 0: nothing is told
int64_t getEventFavorPlot(int64_t eventID, int64_t favor); // at just that favour

Value getVisitWantedCfg(int64_t tid); // {star, arrest, time, prisionID}

} // namespace game::visitRead
