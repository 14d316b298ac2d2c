#pragma once

#include "app/common/ItemInfo.h"

#include <string>

namespace game::heroRead {

Value getTemplateCfg(int heroID);                // what the hero begins with; nothing for an unknown one
Value getHeroName(int heroID);                   // its text's id
Value getHeroTitle(int heroID);                  // its text's id, too
int getHeroAvatar(int heroID);                   // without a skin; 0: none
std::vector<ItemInfo> getLevelUpNeed(int level); // what the next level costs; nothing at the last one
std::string getHeroHeadL(int heroID);            // its large head picture; "" without one
std::string getHeroFrameSColor(int faction);     // what lies behind a head, and the frame around it
std::string getHeroFrameS(int faction);

} // namespace game::heroRead
