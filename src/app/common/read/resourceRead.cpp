#include "app/common/read/resourceRead.h"

#include "app/common/ConfigManager.h"

namespace game::resourceRead {

static std::string fieldOf(int64_t id, const char *field)
{
	return gConfig->getClientConfig("resource", id, true)[field].toText();
}

std::string getIcon(int64_t id)
{
	return fieldOf(id, "icon");
}

std::string getSceneRes(int64_t sceneID)
{
	return fieldOf(sceneID, "sceneRes");
}
std::string getGroundRes(int64_t sceneID)
{
	return fieldOf(sceneID, "groundRes");
}
int getSceneResVAnchor(int64_t sceneID)
{
	return gConfig->getClientConfig("resource", sceneID, true)["vAnchor"].toInt();
}
std::string getRoadRes(int64_t sceneID)
{
	return fieldOf(sceneID, "roadRes");
}

std::string getPlantRes(int64_t sceneID, int kind)
{
	std::string family = fieldOf(sceneID, "plants");
	return family.empty() ? family : family + std::to_string(kind);
}

std::string scene_getBGMRes(int64_t id)
{
	return fieldOf(id, "bgm");
}

Value getAvatarConfig(int avatarID)
{
	return gConfig->getClientConfig("avatar", avatarID, true);
}
std::string getAvatarHeadL(int avatarID)
{
	return getAvatarConfig(avatarID)["headL"].toText();
}
std::string getAvatarMinisterAvatar(int avatarID)
{
	return getAvatarConfig(avatarID)["ministerAvatar"].toText();
}
std::string getAvatarPalace(int avatarID)
{
	return getAvatarConfig(avatarID)["palace"].toText();
}
Value getFrameCfgByFaction(int faction)
{
	return gConfig->getClientConfig("faction", faction, true);
}

} // namespace game::resourceRead
