#pragma once

#include <string>
#include <string_view>

// The bars of the main screens come in several looks. The player's choice is kept on the device and is seen when they are
// made next, at his next login.
namespace game::SkinMgr {

inline constexpr const char *skins[] = {"MainSkin01", "MainSkin02"}; // oak; royal blue, as at first

std::string getSkinSubType();
void setSkinSubType(const std::string &skin);
std::string layoutOf(std::string_view bar); // of a screen: its own name, unless it is such a bar in another look

} // namespace game::SkinMgr
