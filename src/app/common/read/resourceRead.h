#pragma once

#include "engine/base/Value.h"

#include <string>

// Pictures by the numbers that tables hold. An unknown number has "".
namespace game::resourceRead {

std::string getIcon(int64_t id);
std::string scene_getBGMRes(int64_t id); // the music of a battle's landscape

// What battles are fought on. A scene with a ground is a world (BattleWorld), else one flat picture, its icon.
std::string getSceneRes(int64_t sceneID); // what lies behind the ground
std::string getGroundRes(int64_t sceneID);
int getSceneResVAnchor(int64_t sceneID); // of a flat one that is higher than the screen: SceneResVAnchorType
std::string getRoadRes(int64_t sceneID);
std::string getPlantRes(int64_t sceneID, int kind); // 1 to 8 are trees, higher ones grass and stones

Value getAvatarConfig(int avatarID);                  // all of a character's pictures; nothing for an unknown one
int getDressedAvatar(int avatarID, int suitAvatarID); // a lord, with his own face, in the dress of another one
std::string getAvatarHeadL(int avatarID);             // the large head
std::string getAvatarMinisterAvatar(int avatarID);    // the bust
std::string getAvatarPalace(int avatarID);            // the whole figure
Value getFrameCfgByFaction(int faction);              // heroFrameS, heroFrameSColor

} // namespace game::resourceRead
