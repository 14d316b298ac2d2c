/*
 * Tells what a duplicate is turned into. Heroes go by their rarity through hero_double; everything
 * else goes through resource_replace, where a row for the very thing comes before the one for its
 * whole type.
 */
#include "app/common/read/resourceReplaceRead.h"

#include "app/common/ConfigManager.h"
#include "app/common/read/heroGrowthRead.h"
#include "app/common/things.h"
#include "server/ResourceEnum.h"

namespace game::resourceReplaceRead {

// A hero is turned into something by his rarity.
static std::vector<ItemInfo> insteadOfHero(int heroID)
{
	Value instead = gConfig->getServerTable("hero_double")[heroRead::getHeroRarity(heroID)]["turnsInto"];
	return instead ? std::vector{ItemInfo::from(instead)} : std::vector<ItemInfo>();
}

std::vector<ItemInfo> getReplaceList(int type, int64_t id)
{
	if (type == ResourceTypeEnum::HERO)
		return insteadOfHero(int(id));
	const Value &table = gConfig->getServerTable("resource_replace");
	// Type 3 with id 20 is sought as 3_20; only when there is no such row does the row of type 3
	// apply.
	Value row = table[Value(std::to_string(type) + "_" + std::to_string(id))];
	return thingsOf((row ? row : table[Value(type)])["list"]);
}

} // namespace game::resourceReplaceRead
