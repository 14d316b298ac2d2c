#include "server/Feature.h"
#include "server/ResourceEnum.h"
#include "server/campaign.h"
#include "server/heroGrowth.h"

// Heroes grow by what battles bring.
namespace server {

namespace {

// So many levels, or as many as the player can pay and the hero's quality allows.
Answer heroLevelUp(Player &player, const Value &asked)
{
	Hero *hero = player.lord().hero(asked["heroID"].toInt());
	if (!hero)
		return Answer::refused("WRONG_PARAMETER");
	int64_t count = std::clamp<int64_t>(asked["count"].toWhole(1), 1, 10);
	int before = hero->level, highest = limitsOf(*hero, tablesOf(player.world())).levelAt(hero->quality);
	auto need = [&] { return costs(player.world().table("hero_level")[hero->level]["needRes"]); };
	if (need().empty())
		return Answer::refused("HERO_LEVEL_MAX");
	if (hero->level >= highest)
		return Answer::refused("HERO_QUALITY_FIRST");
	for (; count > 0 && hero->level < highest && !need().empty() && player.pay(need()); count--)
		hero->level++;
	if (hero->level == before)
		return Answer::refused("NOT_ENOUGH");
	player.heroChanged(*hero);
	player.happened({.what = DeedEnum::HERO_TRAINED, .count = hero->level - before, .which = hero->heroID});
	return Value::table({{"level", hero->level}});
}

// One step of quality, skill, limits or talent. `level` is what the client knows: if he has more already, his tap came twice.
Answer heroGrow(Player &player, const Value &asked)
{
	Hero *hero = player.lord().hero(asked["heroID"].toInt());
	int kind = asked["kind"].toInt(), known = asked["level"].toInt();
	int Hero::*level = levelOf(kind);
	if (!hero || !level || known > hero->*level)
		return Answer::refused("WRONG_PARAMETER");
	if (known < hero->*level)
		return Value::table({{"level", hero->*level}});
	HeroStep step = nextStep(*hero, kind, tablesOf(player.world()));
	if (!step.level)
		return Answer::refused("HERO_LEVEL_MAX");
	if (kind == HeroGrowthEnum::BREAK && !isUnlocked(player, breakthroughs))
		return Answer::refused("HERO_BREAK_LOCKED");
	if (!step.first.empty())
		return Answer::refused(step.first);
	if (!player.pay(costs(step.needRes)))
		return Answer::refused("NOT_ENOUGH");
	hero->*level = step.level;
	player.heroChanged(*hero);
	return Value::table({{"level", step.level}});
}

// Stages that are won again bring Hero Badges since heroes rise in quality by them. Who has won some before that gets, once, what
// he lacks of theirs.
void makeUpBadges(Player &player)
{
	constexpr const char *done = "badgesMadeUp";
	if (std::as_const(player).state("hero")[done])
		return;
	player.state("hero").set(done, true);
	int64_t missing = -player.hasDone(DeedEnum::RESOURCE_GOT, ResourceIDEnum::HERO_POINT);
	for (auto [id, row] : player.world().table("main_section").entries())
		if (int64_t stage = id.toWhole(); !player.world().table("section_post")[id]) // outposts bring none
			missing +=
				player.hasDone(DeedEnum::STAGE_SWEPT, stage) +
				std::max<int64_t>(0, player.hasDone(DeedEnum::BATTLE_WON, stage) - player.hasDone(DeedEnum::STAGE_PASSED, stage));
	if (missing > 0)
		player.give({{.type = ResourceTypeEnum::HERO_POINT, .id = ResourceIDEnum::HERO_POINT, .count = missing}});
}

// Who grew before there were qualities has the one that he needs for his level.
void load(Player &player)
{
	makeUpBadges(player);
	for (Hero &hero : player.lord().heroInfos)
		hero.quality = soundQuality(hero, tablesOf(player.world()));
}

const Register hero{{.name = "hero", .requests = {{"heroLevelUp", heroLevelUp}, {"heroGrow", heroGrow}}, .load = load}};

} // namespace

} // namespace server
