/*
 * Goes through the item table for shards that make up a hero, and lists those whose hero isn't at
 * court while the bag holds fewer than his synthesis asks for.
 */
#include "server/missingHeroes.h"

#include "server/ResourceEnum.h"
#include "server/bag.h"

#include <algorithm>

namespace server {

using serverEnum::ResourceTypeEnum;

std::vector<MissingHero> missingHeroes(const Player &player)
{
	std::vector<MissingHero> missing;
	const Value &wholes = player.world().table("item_synthesis");
	for (auto [id, row] : player.world().table("item_base").entries()) {
		// Items with another use get an empty row here, and the check below drops them before
		// product is read.
		const Value &whole = row["activeUse"] == callsSomebody ? wholes[row["parameter"]] : Value();
		if (!whole)
			continue;
		Item hero = costs(Value::list({whole["product"]})).front();
		bool isAtCourt = std::ranges::find(player.lord().heroInfos, int(hero.id), &Hero::heroID) != player.lord().heroInfos.end();
		int64_t owned = player.count({ResourceTypeEnum::ITEM, id.toWhole()}), needed = whole["synthesisCount"].toWhole();
		if (hero.type == ResourceTypeEnum::HERO && !isAtCourt && owned < needed)
			missing.push_back({int(hero.id), id.toWhole(), owned, needed});
	}
	return missing;
}

} // namespace server
