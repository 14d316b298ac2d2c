#pragma once

#include "engine/base/Value.h"

#include <string>
#include <vector>

// How far heroes can grow: each quality has a band of levels of its own. Unknown heroes and rarities have nothing.
namespace game::heroRead {

std::vector<int> getAllHeroIDs();
int getHeroRarity(int heroID);
Value getLevelimitCfg(int rarity);            // the highest level of each quality, by its number
int getHeroMaxLevel(int rarity, int quality); // 0: there is no such quality
int getMaxQualityByRarity(int rarity);
int getHeroQualityByLv(int rarity, int level); // that a hero of this level has at least
std::vector<int> getQualities(int rarity);
struct Levels {
	int lowest = 1, highest = 1;
};
Levels getLevelsOfQuality(int rarity, int quality);

int getMaxSkillLv(int heroID);
int getMaxSkillLv(int heroID, int quality); // at that quality
int getLimitBreakerMax(int heroID);
std::vector<Value> getHeroTalentCfgsByHeroID(int heroID); // what each level of the talent adds, in ten-thousandths
Value getQualityUpCfg(int qualityNeedID); // rarity * 10 + faction: steps {target, needRes: [[type, id, count]...]}

} // namespace game::heroRead
