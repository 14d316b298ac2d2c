#include "server/Feature.h"

// Heroes grow by what battles bring.
namespace server {

namespace {

// So many levels, or as many as the player can pay.
Answer heroLevelUp(Player &player, const Value &asked)
{
	Hero *hero = player.lord().hero(asked["heroID"].toInt());
	if (!hero)
		return Answer::refused("WRONG_PARAMETER");
	int64_t count = std::clamp<int64_t>(asked["count"].toWhole(1), 1, 10);
	int before = hero->level;
	for (; count > 0; count--) {
		std::vector<Item> need = costs(player.world().table("hero_level")[hero->level]["needRes"]);
		if (need.empty() && hero->level == before)
			return Answer::refused("HERO_LEVEL_MAX");
		if (need.empty() || !player.pay(need))
			break;
		hero->level++;
	}
	if (hero->level == before)
		return Answer::refused("NOT_ENOUGH");
	player.heroChanged(*hero);
	player.happened({.what = DeedEnum::HERO_TRAINED, .count = hero->level - before, .which = hero->heroID});
	return Value::table({{"level", hero->level}});
}

const Register hero{{.name = "hero", .requests = {{"heroLevelUp", heroLevelUp}}}};

} // namespace

} // namespace server
