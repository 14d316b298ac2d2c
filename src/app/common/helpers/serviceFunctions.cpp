/*
 * Works out formula results, day and week borders, gold prices, conditions and weighted draws.
 * Days in UTC are plain arithmetic on seconds, while the device's midnights go through dateOf and
 * timeOf, so the two can differ by the time zone. Where a time is left out, most take systemTime,
 * which follows gTimeTrigger once it exists; getCurDate takes the device's clock. Prices are
 * worked out as doubles and rounded up at the end.
 */
#include "app/common/helpers/serviceFunctions.h"

#include "app/common/timeTrigger.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/files/Codes.h"

#include <chrono>
#include <cmath>
#include <numeric>

namespace game {

Value calcFormula(const Value &prop_formula, const Value &id, const ValueList &arguments)
{
	const Value &row = prop_formula[id];
	return row.isNothing() ? Value(0) : row["formula"].isFunction() ? row["formula"].call(arguments) : row["formula"];
}

int64_t calcFormulaI(const Value &prop_formula, const Value &id, const ValueList &arguments)
{
	// Floor goes down for negative results too: -0.5 becomes -1, where a bare cast would give 0.
	return static_cast<int64_t>(std::floor(calcFormula(prop_formula, id, arguments).toReal()));
}

} // namespace game

namespace game::serviceFunctions {

constexpr Time day = 86400;

static Time floorDay(Time time)
{
	// The remainder of a negative time is negative, so a day is added and the remainder taken
	// again: for -1 it is 86399, and the day begins at -86400.
	return time - ((time % day) + day) % day;
}

Time deviceTime()
{
	using namespace std::chrono;
	return duration_cast<seconds>(system_clock::now().time_since_epoch()).count();
}

Time systemTime()
{
	return gTimeTrigger ? static_cast<Time>(gTimeTrigger->serverTime()) : deviceTime();
}

Time getTodayZeroHourUTC(std::optional<Time> time)
{
	return floorDay(time ? *time : systemTime());
}

Time getTodayRemainTime()
{
	// A whole day at midnight itself, never 0.
	return day - (systemTime() - getTodayZeroHourUTC());
}

bool isSameDay(Time time1, std::optional<Time> time2)
{
	return differDays(time1, time2) == 0;
}

Time differDays(Time time1, std::optional<Time> time2)
{
	// Whole days are compared, not spans: two seconds around a midnight give 1, and the order of
	// the times does not matter.
	return std::abs(floorDay(time2 ? *time2 : systemTime()) - floorDay(time1)) / day;
}

static Time deviceMidnight(Time time)
{
	Date date = dateOf(time);
	return timeOf({.year = date.year, .month = date.month, .day = date.day});
}

Time getWeehoursUTC()
{
	return deviceMidnight(systemTime());
}

bool isInWeehours()
{
	return systemTime() == getWeehoursUTC();
}

bool isInSundayWeehours()
{
	// dateOf counts weekdays from Sunday as 1, unlike gWeekDay, where Sunday is 7.
	return isInWeehours() && dateOf(systemTime()).wday == 1;
}

Time getCurDate(std::optional<Time> time)
{
	return deviceMidnight(time ? *time : deviceTime());
}

bool isSameYearWeeks(int firstDay, Time time1, std::optional<Time> time2)
{
	Time now = systemTime();
	Date newYear{.year = dateOf(now).year};
	int weekday = (dateOf(timeOf(newYear)).wday + 5) % 7 + 1; // Monday is 1
	// Moves on to the first firstDay of the year. If New Year is a Wednesday and weeks begin on
	// Monday, (1 - 3 + 7) % 7 = 5 days are added.
	newYear.day += (firstDay - weekday + 7) % 7;
	Time origin = timeOf(newYear);
	// Floor puts the days before the origin in week -1; cutting towards 0 would join them to week
	// 0.
	auto week = [origin](Time time) { return std::floor(double(time - origin) / (7 * day)); };
	return week(time1) == week(time2 ? *time2 : now);
}

int64_t resConvertToGold(int64_t id, double amount)
{
	// Written this way round so that NaN gives 0 as well.
	if (!(amount > 0))
		return 0;
	double worth = id == 1004 ? 6 : id == 1005 ? 25 : id == 1027 ? 100 : 1;
	double discount = std::max(0.55, 1 - amount / (amount + 610000)); // of large amounts
	// For 1000 of an id worth 1: 4 * 0.998 + 1 = 4.99, so 5 gold.
	return static_cast<int64_t>(std::ceil(amount / 250 * discount * worth + 1));
}

int64_t timeConvertToGold(double seconds, TimeOf what)
{
	if (!(seconds > 0))
		return 0;
	if (what == TimeOf::materialFactory)
		return refineryTimeCovertToGold(seconds);
	double discount = std::max(0.67, 1 - seconds / (seconds + 1750000));
	// An hour of building: 163.6 * 0.998 - 13 = 150.3, so 151, which the cap of 150 an hour below
	// brings to 150. Armies go without both the 13 off and the cap.
	double price = std::max(1.0, std::ceil(seconds / 22 * discount - (what == TimeOf::army ? 0 : 13)));
	if (what == TimeOf::allianceTech)
		price = std::max(1.0, std::ceil(price * 0.25));
	if (what != TimeOf::army)
		price = std::min(price, std::ceil(seconds / 3600 * 150));
	return static_cast<int64_t>(price);
}

int64_t refineryTimeCovertToGold(double seconds)
{
	auto minutes = static_cast<int64_t>(std::ceil(std::max(0.0, seconds) / 60));
	// Begun minutes count as whole and each two cost 1, rounded up: 121 seconds are 3 minutes and
	// cost 2.
	return (minutes + 1) / 2;
}

static int64_t decoded(int64_t encoded, int kind, const char *name)
{
	if (encoded / 10000 == kind)
		return encoded % 10000;
	log(std::string(name) + " valueType is error v=" + std::to_string(encoded));
	return 0;
}

int64_t getPermillageValue(int64_t encoded)
{
	return decoded(encoded, 1, "getPermillageValue");
}
int64_t getValue(int64_t encoded)
{
	return decoded(encoded, 2, "getValue");
}

double getIntPart(double x)
{
	// 2.9999995 gives 3, 2.5 gives 2, and a whole number stays as it is.
	double above = std::ceil(x);
	return above - x <= 0.000001 ? above : above - 1;
}

std::optional<Condition> checkCondtion(const std::vector<Condition> &conditions, const Lord &lord)
{
	for (const Condition &one : conditions) {
		bool hasLevel = lord.vipLevel >= one.condValue;
		// A condKey not named here, such as ITEM, counts as met.
		bool isMet = one.condKey == gConditionType::VIP_LEVEL_AND_ACTIVE ? lord.isVipActive && hasLevel
					 : one.condKey == gConditionType::VIP_ACTIVE         ? lord.isVipActive
					 : one.condKey == gConditionType::VIP_LEVEL          ? hasLevel
					 : one.condKey == gConditionType::CASTLE_LEVEL       ? lord.castleLevel >= one.condValue
																		 : true;
		if (!isMet)
			return one;
	}
	return {};
}

size_t randomItem(const std::vector<double> &weights)
{
	double total = std::accumulate(weights.begin(), weights.end(), 0.0);
	if (!(total > 0))
		return 0;
	// With weights 2, 0, 3 and a draw of 0.5, drawn starts at 2.5, falls to 0.5 after the first,
	// skips the second and passes below 0 at the third, so the result is 3.
	double drawn = randomReal() * total;
	size_t last = 0; // rounding must not lead past the last one that weighs something
	for (size_t i = 0; i < weights.size(); i++) {
		if (weights[i] <= 0)
			continue;
		last = i + 1;
		if ((drawn -= weights[i]) < 0)
			break;
	}
	return last;
}

} // namespace game::serviceFunctions
