/*
 * Picks a role's stories out of character_plot by going through the whole table, and sorts them by
 * their order column.
 */
#include "app/common/read/characterPlotRead.h"

#include "app/common/ConfigManager.h"

namespace game::characterPlotRead {

Value getCfg(int64_t roleID, int order)
{
	// Should two stories share an order, the first that getPlots() gives is taken.
	for (const Value &row : getPlots(roleID))
		if (row["order"] == order)
			return row;
	return {};
}

std::vector<Value> getPlots(int64_t roleID)
{
	std::vector<Value> plots;
	for (const Value &row : gConfig->getServerTable("character_plot").items())
		if (row["roleID"] == roleID)
			plots.push_back(row);
	// This sort isn't stable: rows with equal order may come in either sequence.
	std::sort(plots.begin(), plots.end(), [](auto &a, auto &b) { return a["order"].toInt() < b["order"].toInt(); });
	return plots;
}

Value getPlot(int64_t plotID)
{
	return gConfig->getServerTable("character_plot")[Value(plotID)];
}

} // namespace game::characterPlotRead
