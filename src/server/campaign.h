#pragma once

#include "server/BattleEnum.h"
#include "server/Player.h"

// How far a player has come in the campaign, for the features that hang on it.
namespace server {

bool isSectionOpen(Player &player, int sectionID); // passed already, or the next one
std::vector<Item> battleCost(Player &player, int sectionID);
const Value &eventCost(World &world, int where); // the same for all stages of that world while its event is on; nothing: it isn't
bool paySection(Player &player, int sectionID);  // false: there isn't enough
bool payStamina(Player &player, const std::vector<Item> &cost); // the same for any battle; what is missing comes back by itself
bool passSection(Player &player, int sectionID,
				 int battleType = BattleTypeEnum::PVE_CHAPTER); // it has been won: true for the first time
int freedLands(Player &player);                                 // chapters of the first world that he has won to the end
struct PostBonus {
	int64_t taxAdd = 0, harvestAdd = 0; // percent
};
PostBonus postBonus(Player &player);                                     // of the outposts that he holds
Item dropOf(Player &player, int groupID);                                // one of a drop_group's things, by chance
std::vector<Item> rewardOf(Player &player, int sectionID, bool isFirst); // with the stars of a first victory
bool isMet(Player &player, const Value &condition); // [ConditionTypeEnum, parameters...], as doors and chapters ask for it
bool isUnlocked(Player &player, int system);        // as the row of unlock_config with this number asks for it

} // namespace server
