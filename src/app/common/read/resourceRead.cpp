#include "app/common/read/resourceRead.h"

#include "app/common/ConfigManager.h"

namespace game::resourceRead {

std::string getIcon(int64_t id)
{
	return gConfig->getClientConfig("resource", id, true)["icon"].toText();
}

std::string scene_getBGMRes(int64_t id)
{
	return gConfig->getClientConfig("resource", id, true)["bgm"].toText();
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
