/*
 * Adds heroes that arrive as items: the first copy joins the lord's heroInfos, and further copies
 * become the item that hero_double sets for the hero's rarity. giveHero leaves that item in the
 * heroDoubles state, and withDoubles writes such records into the hero entries of an answer.
 */
#include "server/newHeroes.h"

#include "server/Feature.h"
#include "server/ResourceEnum.h"
#include "server/heroGrowth.h"

#include <algorithm>

namespace server {

using serverEnum::ResourceTypeEnum;

static void giveHero(Player &player, const Item &item)
{
	int64_t coming = std::clamp<int64_t>(item.count, 0, 100);
	if (coming && !player.lord().hero(int(item.id))) {
		auto &heroes = player.lord().heroInfos;
		int64_t last = 0;
		for (const Hero &hero : heroes)
			last = std::max(last, hero.id);
		Hero hero{.id = last + 1, .heroID = int(item.id)};
		hero.quality = soundQuality(hero, tablesOf(player.world()));
		heroes.push_back(hero);
		player.heroChanged(heroes.back());
		coming--;
	}
	player.happened({.what = DeedEnum::HERO_GOT, .count = item.count, .which = item.id});
	const Value &rarity = player.world().table("hero_template")[Value(item.id)]["rarity"],
				&turnsInto = player.world().table("hero_double")[rarity]["turnsInto"];
	if (!coming || !turnsInto)
		return;
	Item instead = costs(Value::list({turnsInto})).front();
	// Three of a hero he lacks leave coming at 2, so the replacement is given twice; three of one
	// he owns give it three times.
	instead.count *= coming;
	player.give({instead});
	player.state(heroDoubles).set(item.id, engine::toRecord(instead));
}

static void mark(Value &content, const Value &turned)
{
	if (content["type"] == int(ResourceTypeEnum::HERO))
		content.set("tag", turned[content["id"]]);
	// Hero entries may lie deep inside an answer, hence the descent.
	for (Value part : content.items())
		if (part.isList() || part.isTable())
			mark(part, turned);
}

Value withDoubles(const Value &answer, const Value &turned)
{
	Value marked = answer.clone(); // parts of it may belong to a table
	mark(marked, turned);
	return marked;
}

const Register heroes{{.name = "newHeroes", .gives = {{ResourceTypeEnum::HERO, giveHero}}}};

} // namespace server
