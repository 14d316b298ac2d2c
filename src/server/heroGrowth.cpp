/*
 * Works out how far a hero may grow and what his next step costs, from tables that come through a
 * TableOf. limitsOf() finds the row for the hero's rarity, and nextStep() holds his present state
 * against it and adds the price. Nothing here changes the hero or pays: the caller does both,
 * writing the new level through the member that levelOf() names.
 */
#include "server/heroGrowth.h"

#include "server/World.h"

#include <algorithm>

namespace server {

std::vector<int> HeroLimits::qualities() const
{
	std::vector<int> all;
	for (auto [key, level] : row_.entries())
		if (int quality = key.toInt()) // other columns have names
			all.push_back(quality);
	// qualityAt() takes the first quality that fits, and highestQuality() the last, so both need
	// this order.
	std::ranges::sort(all);
	return all;
}

int HeroLimits::highestQuality() const
{
	auto all = qualities();
	return all.empty() ? 0 : all.back();
}

// With limits of 20 at quality 1 and 40 at quality 2, level 20 gives 1 and level 21 gives 2. A
// level above them all gives the highest quality, and a row without qualities gives 0.
int HeroLimits::qualityAt(int level) const
{
	for (int quality : qualities())
		if (level <= levelAt(quality))
			return quality;
	return highestQuality();
}

int HeroLimits::levelAt(int quality) const
{
	return row_[std::to_string(quality)].toInt();
}

int HeroLimits::skillAt(int quality) const
{
	return row_["skills"].at(quality).toInt(1);
}

// The function keeps a reference to the world and must not outlive it.
TableOf tablesOf(const World &world)
{
	return [&world](const char *name) { return world.table(name); };
}

HeroLimits limitsOf(const Hero &hero, const TableOf &table)
{
	return HeroLimits(table("hero_levelimit")[table("hero_template")[hero.heroID]["rarity"]]);
}

int soundQuality(const Hero &hero, const TableOf &table)
{
	return std::max(
		{hero.quality, table("hero_template")[hero.heroID]["quality"].toInt(1), limitsOf(hero, table).qualityAt(hero.level)});
}

int Hero::*levelOf(int kind)
{
	switch (kind) {
	case HeroGrowthEnum::QUALITY: return &Hero::quality;
	case HeroGrowthEnum::SKILL: return &Hero::skillLv;
	case HeroGrowthEnum::BREAK: return &Hero::breakLv;
	case HeroGrowthEnum::TALENT: return &Hero::talentLv;
	default: return nullptr;
	}
}

static Value priceOf(const Hero &hero, int kind, int level, const TableOf &table)
{
	// Rows join two numbers: kind 2 to level 5 is row 205, and rarity 4 with faction 2 is row 42.
	// For quality, that row lists steps, searched by the quality they lead to.
	constexpr int perKind = 100, perRarity = 10;
	if (kind != HeroGrowthEnum::QUALITY)
		return table("hero_growth")[kind * perKind + level]["needRes"];
	Value cfg = table("hero_template")[hero.heroID];
	Value steps = table("hero_quality_up")[cfg["rarity"].toInt() * perRarity + cfg["faction"].toInt()]["steps"];
	for (const Value &step : steps.items())
		if (step["target"] == level)
			return step["needRes"];
	return {};
}

HeroStep nextStep(const Hero &hero, int kind, const TableOf &table)
{
	HeroLimits limits = limitsOf(hero, table);
	auto step = [&](int highest, bool isReady, const char *first) -> HeroStep {
		// levelOf() must know each kind that has a case below, since its null can't be used here.
		int level = hero.*levelOf(kind) + 1;
		if (level > highest)
			return {};
		// The price is filled in even if something else is needed first.
		return {.level = level, .first = isReady ? "" : first, .needRes = priceOf(hero, kind, level, table)};
	};
	switch (kind) {
	case HeroGrowthEnum::QUALITY:
		// A hero has to reach the highest level of his present quality before he rises to the
		// next.
		return step(limits.highestQuality(), hero.level >= limits.levelAt(hero.quality), "HERO_LEVEL_FIRST");
	case HeroGrowthEnum::SKILL:
		return step(limits.highestSkill(), hero.skillLv < limits.skillAt(hero.quality), "HERO_QUALITY_FIRST");
	case HeroGrowthEnum::BREAK: return step(limits.breaks(), true, "");
	case HeroGrowthEnum::TALENT: {
		int best = limits.highestQuality();
		// Talent comes after quality, level and skill are at their highest; broken limits aren't
		// asked for.
		bool isGrown = hero.quality >= best && hero.level >= limits.levelAt(best) && hero.skillLv >= limits.highestSkill();
		return step(limits.highestTalent(), isGrown, "HERO_TALENT_LAST");
	}
	default: return {};
	}
}

int rivalQuality(int level)
{
	constexpr int highest = 5, levels = 12;
	// Levels below 12 give 1, level 12 gives 2, and from level 48 on it stays at 5.
	return std::min(highest, 1 + level / levels);
}

} // namespace server
