#pragma once

#include "engine/base/Value.h"

// The alliance duel's rivals and rules; how the rivals look is DuelRead's.
namespace game::AllianceDuelRead {

// {background, background1, background2, titlePic, introduce, allianceActiveRequire, allianceActiveRewardShow, rankReward};
// nothing for others
Value rival_getCfgByID(int duelID);
Value config(const char *name);    // freeInspirePersonalMax, freeInspireAllianceMax, freeInspireEffect, payInspirePersonalMax
Value inspire_next(int paidTimes); // what the next one adds and costs: {inspireEffect, inspireCost}; the last row stays
int getInspireIconNum(int64_t percent);

} // namespace game::AllianceDuelRead
