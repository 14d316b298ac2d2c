/*
 * Answers how far a hero can grow. Limits hang on the rarity and not on the hero, so questions
 * about a hero first fetch his rarity and then ask server::HeroLimits, which is made from that
 * rarity's row of hero_levelimit. The client thus uses the server's own rules for levels, skills,
 * breaks and talents.
 */
#include "app/common/read/heroGrowthRead.h"

#include "app/common/ConfigManager.h"
#include "app/common/read/heroRead.h"
#include "battle/BattleUnitUtils.h"
#include "server/heroGrowth.h"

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

static server::HeroLimits limitsOf(int rarity)
{
	return server::HeroLimits(getLevelimitCfg(rarity));
}

int getHeroMaxLevel(int rarity, int quality)
{
	return limitsOf(rarity).levelAt(quality);
}

std::vector<int> getQualities(int rarity)
{
	return limitsOf(rarity).qualities();
}

int getMaxQualityByRarity(int rarity)
{
	return limitsOf(rarity).highestQuality();
}

int getHeroQualityByLv(int rarity, int level)
{
	return limitsOf(rarity).qualityAt(level);
}

Levels getLevelsOfQuality(int rarity, int quality)
{
	// A band starts one above the highest level of the quality before. If quality 1 ends at 20 and
	// quality 2 at 40, quality 2 is 21 to 40; the first has none before it and starts at 1.
	return {quality <= 1 ? 1 : getHeroMaxLevel(rarity, quality - 1) + 1, getHeroMaxLevel(rarity, quality)};
}

int getMaxSkillLv(int heroID)
{
	return limitsOf(getHeroRarity(heroID)).highestSkill();
}

int getMaxSkillLv(int heroID, int quality)
{
	return limitsOf(getHeroRarity(heroID)).skillAt(quality);
}

int getLimitBreakerMax(int heroID)
{
	return limitsOf(getHeroRarity(heroID)).breaks();
}

std::vector<Value> getHeroTalentCfgsByHeroID(int heroID)
{
	std::vector<Value> levels;
	// The hero only decides how many levels there are; the shares are the same for all heroes.
	// Level 1 is at index 0.
	for (int level = 1; level <= limitsOf(getHeroRarity(heroID)).highestTalent(); level++)
		levels.push_back(battle::BattleUnitUtils::talentShare(level));
	return levels;
}

Value getQualityUpCfg(int qualityNeedID)
{
	return gConfig->getServerConfig("hero_quality_up", qualityNeedID, true)["steps"];
}

} // namespace game::heroRead
