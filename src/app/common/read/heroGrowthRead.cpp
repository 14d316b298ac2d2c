#include "app/common/read/heroGrowthRead.h"

#include "app/common/ConfigManager.h"
#include "app/common/read/heroRead.h"
#include "app/common/read/skillRead.h"

#include <algorithm>

namespace game::heroRead {

std::vector<int> getAllHeroIDs()
{
	std::vector<int> ids;
	for (auto [id, row] : gConfig->getServerTable("hero_template").entries())
		ids.push_back(id.toInt());
	return ids;
}

int getHeroRarity(int heroID)
{
	return getTemplateCfg(heroID)["rarity"].toInt();
}

Value getLevelimitCfg(int rarity)
{
	return gConfig->getServerConfig("hero_levelimit", rarity, true);
}

int getHeroMaxLevel(int rarity, int quality)
{
	return getLevelimitCfg(rarity)[std::to_string(quality)].toInt();
}

std::vector<int> getQualities(int rarity)
{
	std::vector<int> qualities;
	for (auto [key, level] : getLevelimitCfg(rarity).entries())
		if (int quality = key.toInt()) // other columns have names
			qualities.push_back(quality);
	std::sort(qualities.begin(), qualities.end());
	return qualities;
}

int getMaxQualityByRarity(int rarity)
{
	auto qualities = getQualities(rarity);
	return qualities.empty() ? 0 : qualities.back();
}

int getHeroQualityByLv(int rarity, int level)
{
	for (int quality : getQualities(rarity))
		if (level <= getHeroMaxLevel(rarity, quality))
			return quality;
	return getMaxQualityByRarity(rarity);
}

Levels getLevelsOfQuality(int rarity, int quality)
{
	return {quality <= 1 ? 1 : getHeroMaxLevel(rarity, quality - 1) + 1, getHeroMaxLevel(rarity, quality)};
}

int getMaxSkillLv(int heroID)
{
	return skillRead::getSkillLevelMax(getTemplateCfg(heroID)["skillActive"].toInt());
}

int getLimitBreakerMax(int heroID)
{
	return getLevelimitCfg(getHeroRarity(heroID))["breakMax"].toInt();
}

std::vector<Value> getHeroTalentCfgsByHeroID(int heroID)
{
	std::vector<Value> levels;
	for (const Value &level : getLevelimitCfg(getHeroRarity(heroID))["talents"].items())
		levels.push_back(level);
	return levels;
}

Value getQualityUpCfg(int qualityNeedID)
{
	return gConfig->getServerConfig("hero_quality_up", qualityNeedID, true)["steps"];
}

} // namespace game::heroRead
