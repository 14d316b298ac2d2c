#pragma once

#include "engine/base/Value.h"

#include <string>
#include <vector>

// How children grow up, and what may become of them. Talents, also called gears, are 1 physique, 2 wisdom, 3 command.
namespace game::childRead {

Value getRules();                                // the row of the table "child"
Value getChildImage(int imageID, int phase);     // {image: its avatar, background, sex}; nothing for an unknown one
Value getChildCharacter(int character);          // {digitID, characterName, characterDesc}: texts' ids
std::string getRandomName(int sex);              // as newborns are called
Value getChildTalk(int phase, const char *kind); // a text's id, or for "standBy" a list of them

Value getGift(int phase, int gear);        // {talentAttribute, giftID, giftIcon}
int getGiftBonus(int phase, int gear);     // points in that talent
Value getChildGuardPreviewCfg(int rarity); // {gearA, gearB, gearC}: [row of getChildGuardRandomCfg() or 0, talent that it takes]
Value getChildGuardRandomCfg(int id);
std::vector<Value> getCommandTroops(int rarity); // {index, troopsType, talentAttributeLimitClient}: what a roll may give
int getLowStar();                                // up to that rarity a child leads the one troop that it was born for

} // namespace game::childRead
