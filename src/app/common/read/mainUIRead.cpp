/*
 * Finds rows of main_ui by their key, by an activity or by their group. A row's activityID may be
 * one id or a list of them, so getActivities brings both to a vector, which getCfg then searches.
 */
#include "app/common/read/mainUIRead.h"

#include "app/common/ConfigManager.h"
#include "app/common/localized/i18n.h"

#include <algorithm>

namespace game::mainUIRead {

std::vector<int> getActivities(const Value &row)
{
	const Value &events = row["activityID"];
	if (!events.isList())
		return events ? std::vector{events.toInt()} : std::vector<int>();
	std::vector<int> ids;
	for (const Value &id : events.items())
		ids.push_back(id.toInt());
	return ids;
}

Value getCfg(int id)
{
	Value rows = gConfig->getClientTable("main_ui");
	// A row's own key wins over an activity of the same number; the scan below runs only when no
	// key fits.
	if (const Value &row = rows[id])
		return row;
	for (const Value &row : rows.items()) // few belong to activities
		for (int event : getActivities(row))
			if (event == id)
				return row;
	return {};
}

Value getBtnName(int id)
{
	const Value row = getCfg(id);
	return row ? i18nt(row["name"]) : Value("");
}

std::vector<Value> getGroup(int group)
{
	std::vector<Value> rows;
	for (const Value &row : gConfig->getClientTable("main_ui").items())
		if (row["group"].toInt() == group)
			rows.push_back(row);
	// Stable, so that rows of equal priority keep the table's order.
	std::stable_sort(rows.begin(), rows.end(), [](auto &a, auto &b) { return a["priority"].toInt() < b["priority"].toInt(); });
	return rows;
}

} // namespace game::mainUIRead
