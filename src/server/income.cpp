/*
 * Sums what one collection of an income brings and how many collections fit. The type picks the
 * column names, and both sums go through the same reached milestones.
 */
#include "server/income.h"

namespace server {

namespace {

struct Columns {
	const char *stage, *amount, *times;
};
Columns columnsOf(int type)
{
	constexpr Columns all[] = {{"taxGetAdd", "taxNum", "taxTime"},
							   {"harvestGetAdd", "foodNum", "foodTime"},
							   {"trainGetAdd", "conscriptionNum", "conscriptionTime"}};
	// A type below 1 counts as 1, and one above 3 as 3, so the index stays inside the array.
	return all[std::clamp(type, 1, 3) - 1];
}

template <class Each> void eachReached(const IncomeSources &sources, Each each)
{
	// A milestone whose amount is zero for this type is skipped for its times too.
	for (const Value &row : sources.milestones.items())
		if (row["needPower"].toWhole() <= sources.highestPower && row[columnsOf(sources.type).amount].toWhole())
			each(row);
}

constexpr int64_t whole = 10000;

} // namespace

int64_t IncomeSources::stageAdd() const
{
	return stage[columnsOf(type).stage].toWhole();
}

int64_t IncomeSources::total() const
{
	int64_t amount = base["yield"].toWhole() + stageAdd() + value;
	eachReached(*this, [&](const Value &row) { amount += row[columnsOf(type).amount].toWhole(); });
	// Rounds up: 5 with 1000 percent units is 5.5 and gives 6.
	return (amount * (whole + percent) + whole - 1) / whole; // or a small income would gain nothing by it
}

int64_t IncomeSources::maxTimes() const
{
	int64_t times = base["maxTimes"].toWhole();
	eachReached(*this, [&](const Value &row) { times += row[columnsOf(type).times].toWhole(); });
	return times;
}

int64_t withMiracle(int64_t total, int64_t addIncome)
{
	return total * (whole + addIncome) / whole;
}

} // namespace server
