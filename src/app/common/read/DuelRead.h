#pragma once

#include "engine/base/Geometry.h"
#include "engine/base/Value.h"

#include <string>
#include <vector>

// Rivals of duels and how they look. Segments count from 1; behind the last one its look stays.
namespace game::DuelRead {

Value rival_getCfg(int duelID);     // nothing for an unknown one
int rival_get_duelType(int duelID); // DuelEnum
std::vector<int64_t> rival_get_duelPower(int duelID);
bool rival_get_isEndless(int duelID);
Value rival_get_duelReward(int duelID, int64_t powerIdx); // what the segment holds; nothing: no chest
int rival_get_duelAvatar(int duelID, int64_t powerIdx);
Value rival_get_duelName(int duelID, int64_t powerIdx);          // a deferred text
std::string rival_get_duelNamePic(int duelID, int64_t powerIdx); // his name as a picture in the player's language; mostly ""
struct AvatarFix {
	double scale = 1;
	Point move;
};
AvatarFix rival_get_duelAvatarFix(int duelID, int64_t powerIdx); // how he stands in a duel
AvatarFix rival_get_mainAvatarFix(int duelID, int64_t powerIdx); // and on the page of an alliance's duel
struct Frames {
	std::string head, bar; // "": the usual ones
};
Frames rival_get_frames(int duelID); // a rival of an alliance or of the day may have his own
int rival_get_duelFaction(int duelID, int64_t powerIdx);
int64_t rival_get_duelScene(int duelID);
std::string Misc_getPowerBarSpriteFrameName(int64_t powerIdx);
Value getSectionDuel(int sectionID);  // of a campaign's stage that a rival holds: {duelID}; else nothing
Value getReviveCost(int reviveCount); // of the next time: [type, id, count]; nothing: there is none

} // namespace game::DuelRead
