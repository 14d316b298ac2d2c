#pragma once

#include "engine/base/Value.h"

#include <chrono>

namespace server {

// Rows that count on some days of the year only: "from": [month, day] and "days", with a "year" once. Without them they always
// do.
//
// Gives the day (since 1970) on which this row's present time began, 0 for one that always counts; nothing while it doesn't.
inline std::optional<int64_t> beganOn(const engine::Value &row, int64_t today)
{
	using namespace std::chrono;
	if (!row["from"])
		return 0;
	int thisYear = int(year_month_day(sys_days(days(today))).year());
	for (int one : {thisYear, thisYear - 1}) { // the last days of a year may reach into the next one
		int64_t first = sys_days(year(one) / row["from"].at(1).toInt() / row["from"].at(2).toInt()).time_since_epoch().count();
		if ((!row["year"] || row["year"] == one) && first <= today && today < first + row["days"].toWhole(1))
			return first;
	}
	return {};
}

} // namespace server
