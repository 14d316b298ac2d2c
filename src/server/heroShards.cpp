/*
 * Joins item rows to synthesis rows to learn which heroes come by shards, then measures a lord's
 * stock and court against each. calledBy reads the tables alone, missingHeroes adds what the
 * player has, and wishedOf picks one from that list.
 */
#include "server/heroShards.h"

#include "server/ResourceEnum.h"
#include "server/bag.h"

namespace server {

using serverEnum::ResourceTypeEnum;

HeroShards calledBy(int64_t itemID, const Value &things, const Value &wholes)
{
	const Value row = things[itemID], whole = row["activeUse"] == callsSomebody ? wholes[row["parameter"]] : Value();
	if (!whole)
		return {};
	Item hero = costs(Value::list({whole["product"]})).front();
	if (hero.type != ResourceTypeEnum::HERO)
		return {};
	return {.heroID = int(hero.id), .shardID = itemID, .needed = whole["synthesisCount"].toWhole()};
}

HeroShards &wishedOf(std::vector<HeroShards> &missing, int wishID)
{
	auto wish = std::ranges::find(missing, wishID, &HeroShards::heroID);
	// The list must not be empty, since the fallback dereferences what min_element finds. Of
	// several that lack equally few, the earliest wins.
	return wish == missing.end() ? *std::ranges::min_element(missing, {}, &HeroShards::lacks) : *wish;
}

std::vector<HeroShards> missingHeroes(const Player &player)
{
	std::vector<HeroShards> missing;
	const Value &things = player.world().table("item_base"), &wholes = player.world().table("item_synthesis");
	const auto &heroes = player.lord().heroInfos;
	for (auto [id, row] : things.entries())
		if (HeroShards hero = calledBy(id.toWhole(), things, wholes); hero.heroID) {
			hero.owned = player.count({ResourceTypeEnum::ITEM, hero.shardID});
			hero.isHere = std::ranges::find(heroes, hero.heroID, &Hero::heroID) != heroes.end();
			// Asked last, because lacks() needs both fields above: 20 owned of 50 leaves 30, but 0
			// if he is here.
			if (hero.isMissing())
				missing.push_back(hero);
		}
	return missing;
}

} // namespace server
