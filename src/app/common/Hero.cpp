#include "app/common/Hero.h"

#include "app/common/read/heroRead.h"
#include "app/common/read/skinRead.h"

namespace game {

Hero Hero::of(int heroID)
{
	Value row = heroRead::getTemplateCfg(heroID);
	Hero hero;
	hero.heroID = heroID;
	hero.level = row["level"].toInt(1);
	hero.quality = row["quality"].toInt(1);
	return hero;
}

int Hero::getRarity() const
{
	return heroRead::getTemplateCfg(heroID)["rarity"].toInt();
}
int Hero::getElement() const
{
	return heroRead::getTemplateCfg(heroID)["faction"].toInt();
}
int Hero::getAvatarID() const
{
	bool isWorn = skinID && skinRead::getDecorate(skinID)["heroID"] == heroID;
	return isWorn ? skinRead::getAvatar(skinID) : heroRead::getHeroAvatar(heroID);
}

} // namespace game
