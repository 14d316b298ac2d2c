/*
 * Sorts rewards for display: each entry gets a key of five numbers, read from the config tables or
 * the player's own heroes, and the list is refilled in the order of the keys. gConfig and
 * gGlobalVal must be set before.
 */
#include "app/constdef/ItemDef.h"

#include "app/common/ConfigManager.h"
#include "app/constdef/GlobalVal.h"
#include "app/constdef/ReportDef.h"

#include <array>

namespace game::ItemDef {

// What decides, the most important first.
using Order = std::array<int64_t, 5>;

static Order orderOf(const Value &reward)
{
	auto field = [&](int place, const char *name) {
		// An entry in list form has its fields at 1 to 3; the name is tried only where the place
		// holds nothing.
		return (reward[place].isNothing() ? reward[name] : reward[place]).toWhole();
	};
	int64_t type = field(1, "type"), id = field(2, "id"), count = field(3, "count"), inType = 0, byId = 0;
	auto read = [&](const char *table, const char *order, const char *key) {
		Value row = gConfig->getServerConfig(table, id, true);
		inType = row[order].toWhole();
		byId = row[key].toWhole();
	};
	if (type == RewardType::HERO)
		read("hero_template", "rarity", "heroID");
	else if (type == RewardType::PARTNER)
		read("partner", "rarity", "partnerID");
	else if (type == RewardType::ITEM)
		read("item_base", "order", "itemID");
	else if (type == RewardType::HERO_INSTANCE && gGlobalVal->ownedHero)
		if (auto hero = gGlobalVal->ownedHero(id)) {
			inType = hero->quality;
			byId = hero->heroID;
		}
	// Rows for types begin after 10000: GOLD, which is 1, reads row 10001.
	int64_t ofType = gConfig->getClientConfig("public_resource", 10000 + type, true)["order"].toWhole();
	// Higher goes first, from left to right. The count is negated, so of two otherwise equal
	// rewards 10 comes before 50.
	return {ofType, inType, byId, id, -count};
}

void SortReward(Value &rewards)
{
	std::vector<std::pair<Order, Value>> ordered;
	for (const Value &reward : rewards.items())
		ordered.emplace_back(orderOf(reward), reward);
	std::stable_sort(ordered.begin(), ordered.end(), [](auto &a, auto &b) { return a.first > b.first; });
	rewards.clear();
	for (auto &[order, reward] : ordered)
		rewards.push(reward);
}

} // namespace game::ItemDef
