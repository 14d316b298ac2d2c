/*
 * Reads what is fixed about a hero from its row in hero_template, and the pictures that go with it
 * from resourceRead. Frames depend only on the faction, heads on the hero's avatar.
 */
#include "app/common/read/heroRead.h"

#include "app/common/ConfigManager.h"
#include "app/common/read/resourceRead.h"
#include "app/common/things.h"

namespace game::heroRead {

Value getTemplateCfg(int heroID)
{
	return gConfig->getServerConfig("hero_template", heroID, true);
}
Value getHeroName(int heroID)
{
	return getTemplateCfg(heroID)["name"];
}
Value getHeroTitle(int heroID)
{
	return getTemplateCfg(heroID)["title"];
}
int getHeroAvatar(int heroID)
{
	return getTemplateCfg(heroID)["avatar"].toInt();
}
std::vector<ItemInfo> getLevelUpNeed(int level)
{
	// The row of a level holds the price of leaving it, not of reaching it.
	return thingsOf(gConfig->getServerConfig("hero_level", level, true)["needRes"]);
}
std::string getHeroHeadL(int heroID)
{
	// The picture belongs to the avatar, whose number needn't be the hero's, so the id is
	// translated first.
	return resourceRead::getAvatarHeadL(getHeroAvatar(heroID));
}
std::string getHeroFrameSColor(int faction)
{
	return resourceRead::getFrameCfgByFaction(faction)["heroFrameSColor"].toText();
}
std::string getHeroFrameS(int faction)
{
	return resourceRead::getFrameCfgByFaction(faction)["heroFrameS"].toText();
}

} // namespace game::heroRead
