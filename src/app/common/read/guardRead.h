#pragma once

#include "engine/base/Value.h"

#include <string>
#include <vector>

// The kinds of troops in the royal guard, by their ids, and how they grow. Unknown ones have nothing.
namespace game::GuardRead {

Value getGuardBaseCfg(
	int64_t troopID); // {index: its id, troopsType, troopName, troopIcon, troopImage, camp, rarity, attributeType, attributeRare}
std::vector<Value> getGuardBaseRarityList(int rarity);

Value getGuardLevelUpSingleCfg(int64_t troopID, int level); // {expNeed: 0 at the highest, upAttribute, power}
int getGuardMaxLevel(int64_t troopID);
int64_t countCurrentToMaxLevelExp(int64_t troopID, int level); // from the beginning of that level

int getGuardFeedLimit(); // so many are annexed at once
Value getGuardMergeCost(int64_t troopID,
						int level);         // {exp, needResource}: what annexing one gives and takes; nothing: it can't be
int64_t getGuardFeatCost();                 // feats for a point of experience
std::string getMercenaryHeadIcon(int camp); // who leads a troop without a child; the name is getMercenaryName()
Value getMercenaryName();

} // namespace game::GuardRead
