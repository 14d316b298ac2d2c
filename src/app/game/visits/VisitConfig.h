#pragma once

#include "app/common/UnlockLogic.h"

// What opens the city's areas and the people in them.
namespace game::VisitConfig {

extern const UnlockSystem unlockSys; // of the areas

// What conditions still want, as a text; nothing for none. Whoever isn't known yet has to be met first: nothing else counts then.
Value getLockStr(const Value &conditions);

int newPeople(int areaID); // how many can be met there since the player has last looked
void setSeen(int areaID);  // he has

} // namespace game::VisitConfig
