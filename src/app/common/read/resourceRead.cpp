/*
 * Turns numbers into names of pictures and music through the client tables resource, avatar and
 * faction. An avatar number may also be a composed one, which getDressedAvatar makes and
 * getAvatarConfig takes apart again, so both must agree on firstLord and perLord.
 */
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

// The kind is appended to the family's name: tree_ and 3 give tree_3. Without a family the result
// stays empty instead of becoming a bare number.
std::string getPlantRes(int64_t sceneID, int kind)
{
	std::string family = fieldOf(sceneID, "plants");
	return family.empty() ? family : family + std::to_string(kind);
}

std::string scene_getBGMRes(int64_t id)
{
	return fieldOf(id, "bgm");
}

// Lords in a suit have no rows of their own: the thousands of their number tell who it is, the rest whose dress he wears.
constexpr int firstLord = 105000000, afterLords = 106000000, perLord = 1000;

// Lord 105000002 in the dress of 105000007 becomes 105000007 + 2 * 1000 = 105002007; in his own
// dress he keeps his number. Both arguments must be plain lord numbers, not composed ones.
int getDressedAvatar(int avatarID, int suitAvatarID)
{
	return avatarID == suitAvatarID ? avatarID : suitAvatarID + (avatarID - firstLord) * perLord;
}

// For 105002007 the division gives lord 2, so the row of 105000002 is taken and its pictures end
// in _wears_7. A plain number such as 105000002 divides to 0 and is read as an ordinary row.
Value getAvatarConfig(int avatarID)
{
	int lord = avatarID > firstLord && avatarID < afterLords ? (avatarID - firstLord) / perLord : 0;
	if (!lord)
		return gConfig->getClientConfig("avatar", avatarID, true);
	// Cloned, because the changes below must not reach the configuration's own row.
	Value own = gConfig->getClientConfig("avatar", firstLord + lord, true).clone();
	for (const char *picture : {"headL", "ministerAvatar", "palace", "palaceSpine"})
		own.set(picture, own[picture].toText() + "_wears_" + std::to_string(avatarID % perLord));
	own.set("avatarID", avatarID);
	return own;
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
