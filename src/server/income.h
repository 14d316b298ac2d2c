#pragma once

#include "engine/base/Value.h"

#include <algorithm>

// What the kingdom's three kinds of income bring (CollectionTypeEnum), and how often. The server counts by it, and the client,
// which shows a collection before it is confirmed, foresees by the same rules.
namespace server {

using engine::Value;

// Times come back one by one until there are as many as fit. More may have been given.
struct CollectTimes {
	int64_t times = 0, maxTimes = 0;
	int64_t next = 0;     // when one more comes; 0: there are enough
	int64_t interval = 1; // seconds

	void pass(int64_t now)
	{
		if (times >= maxTimes) {
			next = 0;
			return;
		}
		if (!next)
			next = now + interval;
		if (next > now)
			return;
		int64_t come = std::min(maxTimes - times, (now - next) / interval + 1);
		times += come;
		next = times < maxTimes ? next + come * interval : 0;
	}
	int64_t use(int64_t count, int64_t now) // tells how many there were
	{
		pass(now);
		int64_t used = std::min(count, std::max<int64_t>(times, 0));
		times -= used;
		pass(now);
		return used;
	}
};

// All that adds to one kind of income.
struct IncomeSources {
	int type = 0;             // CollectionTypeEnum
	Value base;               // its row of "collect"
	Value stage;              // the row of "main_section" of the furthest stage won; or nothing
	Value milestones;         // the table "kingdom_power"
	int64_t highestPower = 0; // of the kingdom
	int64_t percent = 0;      // hundredths of a percent: of heroes and attributes together
	int64_t value = 0;        // of attributes

	int64_t stageAdd() const;
	int64_t total() const; // of one collection
	int64_t maxTimes() const;
};
int64_t withMiracle(int64_t total, int64_t addIncome); // addIncome: hundredths of a percent, of the table "miracle"

} // namespace server
