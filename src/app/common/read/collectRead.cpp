/*
 * Reads the kingdom's incomes and what power or a miracle adds to them, each from its own table.
 */
#include "app/common/read/collectRead.h"

#include "app/common/ConfigManager.h"

#include <algorithm>

namespace game {

Value collectRead::getCollectBaseCfg(int collectType)
{
	return gConfig->getServerConfig("collect", collectType, true);
}
std::string collectRead::getCollectPicture(int collectType)
{
	return getCollectBaseCfg(collectType)["picture"].toText();
}
Value collectRead::getCollectResource(int collectType)
{
	return getCollectBaseCfg(collectType)["resource"];
}
int64_t collectRead::getResourceID(int collectType)
{
	// The resource is [type, id], so the ID is the second entry.
	return getCollectResource(collectType).at(2).toWhole();
}

std::vector<Value> kingdomPowerRead::getShowCfgAll()
{
	std::vector<Value> rows;
	for (const Value &row : gConfig->getServerTable("kingdom_power").items())
		rows.push_back(row);
	// Sorted here because callers expect the smallest power first; rows with equal needPower keep
	// their sequence.
	std::ranges::stable_sort(rows, {}, [](const Value &row) { return row["needPower"].toWhole(); });
	return rows;
}

int64_t miracleRead::getMiracleAddIncome(int miracleType)
{
	// Type 0 stands for no miracle and adds nothing, without a look at the table.
	return miracleType ? gConfig->getServerConfig("miracle", miracleType, true)["addIncome"].toWhole() : 0;
}

} // namespace game
