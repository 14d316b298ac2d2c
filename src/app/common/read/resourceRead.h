#pragma once

#include "engine/base/Value.h"

#include <string>

// Pictures by the numbers that tables hold. An unknown number has "".
namespace game::resourceRead {

std::string getIcon(int64_t id);
std::string scene_getBGMRes(int64_t id); // the music of a battle's landscape

Value getAvatarConfig(int avatarID);       // all of a character's pictures; nothing for an unknown one
std::string getAvatarHeadL(int avatarID);          // the large head
std::string getAvatarMinisterAvatar(int avatarID); // the bust
std::string getAvatarPalace(int avatarID);         // the whole figure
Value getFrameCfgByFaction(int faction);   // heroFrameS, heroFrameSColor

} // namespace game::resourceRead
