/*
 * Finds the owned items that can pay an optional cost, and how often a list of costs can be paid;
 * the caller supplies the stock.
 */
#include "app/constdef/produceDef.h"

#include "app/common/ConfigManager.h"

#include <set>

namespace game::produceDef {

std::vector<int> countCostItemList(const Value &optionalConsume, const std::function<int64_t(int itemID)> &getItemNum)
{
	// An item that meets several conditions is kept once, and the ids come out ascending.
	std::set<int> items;
	if (!optionalConsume.empty())
		for (auto [id, row] : gConfig->getServerTable("item_base").entries())
			for (const Value &condition : optionalConsume.at(1).items())
				if (row["itemType"] == condition.at(1) && row["rarity"] == condition.at(2) && getItemNum(id.toInt()) > 0)
					items.insert(id.toInt());
	return {items.begin(), items.end()};
}

std::optional<int64_t> countMinResCostCount(const Value &synthesisItem, const std::function<int64_t(int type, int id)> &owned)
{
	std::optional<int64_t> least;
	for (const Value &cost : synthesisItem.items())
		if (int64_t needed = cost.at(3).toWhole(); needed > 0) { // what costs nothing limits nothing
			// Whole division: 7 owned at 3 each pay twice. The scarcest cost decides.
			int64_t times = owned(cost.at(1).toInt(), cost.at(2).toInt()) / needed;
			least = std::min(least.value_or(times), times);
		}
	// Also nothing when no cost was above zero, which differs from 0, can't pay.
	return least;
}

} // namespace game::produceDef
