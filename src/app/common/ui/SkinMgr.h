#pragma once

#include <string>

// The bars of the main screens come in two looks, SkinDef::SkinMainType. The player's choice is kept on the device and is seen
// when they are made next, at his next login.
namespace game::SkinMgr {

std::string getSkinSubType();
void setSkinSubType(const std::string &skin);
void nextSkinSubType();
std::string layoutOf(const std::string &screen); // its own name, unless it is such a bar in another look

} // namespace game::SkinMgr
