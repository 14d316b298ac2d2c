/*
 * Picks a team by power, weighted with the element against a stage's enemies, and then gives its
 * last place to a healer if nobody in it heals and one is nearly as strong. The result keeps the
 * order in which the heroes were passed in, not that of their worth.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/hero/bestTeam.h"

#include "app/common/ConfigManager.h"
#include "app/common/read/heroRead.h"
#include "app/common/read/monsterStateRead.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "battle/Battle.h"

namespace game {

// Others, by his skill, and well.
static bool heals(const HeroPtr &hero)
{
	constexpr int much = 10000; // as much as he strikes with
	// The row's number is the skill's with 01 behind it: 1203 gives 120301.
	int64_t skill = heroRead::getTemplateCfg(hero->heroID)["skillActive"].toWhole() * 100 + 1;
	for (const Value &entry : gConfig->getServerConfig("skill_active", skill, true)["skillEffect"].items()) {
		Value effect = gConfig->getServerConfig("skill_effect", entry.at(1), true);
		if (effect["target"]["side"] != "own")
			continue;
		for (const Value &deed : effect["effects"].items())
			if (deed["type"] == "DIRECT_CURE" || (deed["type"] == "CURE" && deed["value"].toInt() >= much))
				return true;
	}
	return false;
}

// Of an element over a stage's enemies: 1 when it strikes all of them harder, -1 when all of them strike it harder.
static double advantage(int element, int sectionID)
{
	using battle::RestrainType;
	int enemies = 0, sum = 0;
	for (const Value &wave : gConfig->getServerConfig("battle_section", sectionID, true)["waves"].items())
		for (const Value &enemy : wave["monsters"].items()) {
			int restrain = battle::restrainOf(element, monsterStateRead::getCfg(enemy["id"].toInt())["faction"].toInt());
			sum += (restrain == RestrainType::RESTRAIN) - (restrain == RestrainType::RESTRAINED);
			enemies++;
		}
	// Of four enemies, two struck harder and one who strikes harder give (2 - 1) / 4 = 0.25. No
	// enemies give 0, which leaves the bare power.
	return enemies ? double(sum) / enemies : 0;
}

std::vector<HeroPtr> chooseTeam(std::vector<HeroPtr> heroes, size_t places, int sectionID)
{
	if (!places)
		return {};
	if (heroes.size() <= places)
		return heroes;
	constexpr double ofElement = 0.1, enoughToHeal = 0.85; // of somebody's power
	std::map<HeroPtr, double> worth;
	for (const HeroPtr &hero : heroes)
		worth[hero] = heroCtrl::getHeroPower(*hero) * (1 + ofElement * advantage(hero->getElement(), sectionID));
	std::vector<HeroPtr> team = heroes;
	std::ranges::stable_sort(team, std::greater(), [&](const HeroPtr &hero) { return worth[hero]; });
	auto healer = std::ranges::find_if(team, heals), last = team.begin() + int64_t(places) - 1;
	// The team is sorted, so a first healer behind last means that nobody before him heals. If
	// last is worth 1000, the healer needs 850.
	if (healer > last && healer != team.end() && worth[*healer] >= worth[*last] * enoughToHeal)
		*last = *healer;
	// After the exchange the healer stands in the list twice; this cuts off his old place.
	team.resize(places);
	std::erase_if(heroes, [&](const HeroPtr &hero) { return std::ranges::find(team, hero) == team.end(); });
	return heroes;
}

} // namespace game
