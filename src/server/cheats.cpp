#include "engine/base/Enum.h"
#include "engine/files/Json.h"
#include "server/Commands.h"
#include "server/ServerEnum.h"

#include <algorithm>

// What developers give themselves: things, heroes, deeds.
namespace server {

namespace {

Answer echo(Player &, const Value &args)
{
	return Value::table({{"result", engine::Json::encode(args)}});
}

// One thing or a list of them; below 0 takes away, at most what is there.
Answer addResource(Player &player, const Value &args)
{
	Value list = args["type"] ? Value::list({args}) : args;
	for (const Value &one : list.items()) {
		Item item{one["type"].toInt(), one["id"].toWhole(), one["count"].toWhole(1)};
		if (item.type < 1)
			return Answer::refused("WRONG_PARAMETER");
		if (item.count >= 0) {
			player.give({item});
			continue;
		}
		item.count = std::min(-item.count, player.count(item));
		if (!player.pay({item}))
			return Answer::refused("WRONG_PARAMETER");
	}
	return {};
}

// Everything, or only these things.
Answer clearBag(Player &player, const Value &args)
{
	auto chosen = engine::fromRecord<std::vector<int64_t>>(args);
	std::vector<Item> all;
	for (auto [id, count] : player.items())
		if (count > 0 && (chosen.empty() || std::ranges::count(chosen, id)))
			all.push_back({ResourceTypeEnum::ITEM, id, count});
	return player.pay(all) ? Answer() : Answer::refused("WRONG_PARAMETER");
}

// A hero who is there gets these levels, another one comes with them.
bool addHero(Player &player, const Value &wish)
{
	int heroID = wish["heroID"].toInt();
	const Value &row = player.world().table("hero_template")[heroID];
	if (!row)
		return false;
	if (!player.lord().hero(heroID))
		player.give({{ResourceTypeEnum::HERO, heroID, 1}});
	Hero *hero = player.lord().hero(heroID);
	if (!hero)
		return false;
	auto set = [&](int &level, const char *name) { level = std::max(0, wish[name].toInt(level)); };
	set(hero->level, "level");
	set(hero->quality, "quality");
	set(hero->skillLv, "skillLevel");
	set(hero->breakLv, "breakLv");
	set(hero->talentLv, "talentLv");
	player.heroChanged(*hero);
	return true;
}
Answer addhero(Player &player, const Value &args)
{
	Value list = args["heroID"] ? Value::list({args}) : args;
	for (const Value &one : list.items())
		if (!addHero(player, one))
			return Answer::refused("WRONG_PARAMETER");
	return {};
}

Answer did(Player &player, const Value &args)
{
	auto deed = engine::membersOf<DeedEnum>().value(argument(args, 1, "deed").toText());
	if (!deed)
		return Answer::refused("a deed is needed, as BATTLE_WON");
	player.happened({.what = DeedEnum::Number(*deed),
					 .count = argument(args, 2, "count").toWhole(1),
					 .which = argument(args, 3, "which").toWhole()});
	return {};
}

const Command all[] = {
	{"echo", "{val = TEXT}", echo},
	{"addResource", "{{type = N, id = N, count = N}}  below 0 takes away", addResource},
	{"clearBag", "[{ITEM, ITEM}]", clearBag},
	{"addhero", "{{heroID = N, level = N, quality = N, skillLevel = N, breakLv = N, talentLv = N}}", addhero},
	{"did", "DEED [TIMES] [WHICH]  as did BATTLE_WON 3; WHICH: the stage, hero or item", did},
};

} // namespace

} // namespace server
