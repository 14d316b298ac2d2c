/*
 * Turns durations and points in time into texts: countdowns, clocks, ages and dates, with most
 * words taken from the translations by id. A point in time first becomes an age through ageOf(),
 * by the server's clock or the device's, and then goes the way of a duration. The clock texts all
 * come from ZadaDConvertSecondToStringNoDay(), and the others cut theirs out of it by position.
 */
#include "app/common/helpers/timeTexts.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/helpers/serviceFunctions.h"
#include "app/common/localized/i18n.h"
#include "app/constdef/wholeDefine.h"
#include "engine/base/Format.h"

namespace game {

constexpr int64_t minute = 60, hour = 3600, day = 86400;

// Drops fractions and takes what is below 0 as 0: 59.9 becomes 59, and a countdown that has run
// out stays at 0.
static int64_t whole(double seconds)
{
	return static_cast<int64_t>(std::max(0.0, seconds));
}

static std::string textWith(int id, const char *name, const Value &argument)
{
	return i18n(id, Value::table({{name, argument}}));
}

std::string ZadaDGetRemainTimeString(double seconds)
{
	int64_t left = whole(seconds);
	// The limits belong to the smaller unit: exactly 3600 gives 60 minutes and 0 seconds, not one
	// hour.
	if (left <= hour)
		return i18n(450051, Value::table({{"minute", left / minute}, {"sec", left % minute}}));
	if (left <= day)
		return i18n(450052, Value::table({{"hour", left / hour}, {"minute", left % hour / minute}}));
	return i18n(450053, Value::table({{"day", left / day}, {"hour", left % day / hour}}));
}

std::string ZadaDConvertSecondToString(double seconds, ClockParts *parts)
{
	int64_t left = whole(seconds);
	// Less than a day keeps the hours at two digits, which the cuts at 0, 3 and 6 rely on. 93784
	// seconds give 1 day and "02:03:04".
	std::string clock = ZadaDConvertSecondToStringNoDay(double(left % day));
	if (parts)
		*parts = {left / day, clock.substr(0, 2), clock.substr(3, 2), clock.substr(6, 2)};
	return left < day ? clock : std::to_string(left / day) + i18n(320008) + " " + clock;
}

std::string ZadaDConvertSecondToStringNoDay(double seconds)
{
	int64_t left = whole(seconds);
	// Hours run on past a day: 90000 seconds are "25:00:00".
	return format("%02d:%02d:%02d", {left / hour, left % hour / minute, left % minute});
}

std::string ZadaDConvertSecondToStringNoDayNoHour(double seconds)
{
	std::string clock = ZadaDConvertSecondToStringNoDay(seconds);
	return whole(seconds) < hour ? clock.substr(3) : clock;
}

DayAndHours ZadaDConverSecondToDayAndHours(int64_t seconds)
{
	// Exactly one day keeps its 86400 seconds as the rest, while two days leave 0. The hours are
	// the total: 90000 gives 1, 3600 and 25.
	return {seconds / day, seconds == day ? day : seconds % day, seconds / hour};
}

std::string ZadaDConverSecondToDate(double seconds, AgeStyle style)
{
	struct Unit {
		int64_t size;
		const char *letter;
		int text;
		const char *argument;
	};
	static constexpr Unit units[] = {
		{day, "d", 320004, "day"}, {hour, "h", 320003, "hour"}, {minute, "m", 320002, "min"}, {1, "s", 320001, "sec"}};
	seconds = std::max(0.0, seconds);
	// The search leaves out the last unit, which is then what it falls back on, so less than a
	// second is still told in seconds.
	auto unit =
		std::find_if(std::begin(units), std::end(units) - 1, [&](const Unit &one) { return seconds >= double(one.size); });
	// Only seconds keep their fraction; 90 seconds are 1 minute.
	double count = unit->size == 1 ? seconds : std::floor(seconds / double(unit->size));
	if (style.isEnglish)
		return numberText(count) + unit->letter + (style.isPast ? " ago" : "");
	std::string age = textWith(unit->text, unit->argument, numberText(count));
	return style.isPast ? textWith(320005, "time", age) : age;
}

static double ageOf(double time, bool useServerTime)
{
	return double(useServerTime ? serviceFunctions::systemTime() : serviceFunctions::deviceTime()) - time;
}

std::string ZadaDConverSecondToDateByTime(double time, AgeStyle style, bool useServerTime)
{
	return ZadaDConverSecondToDate(ageOf(time, useServerTime), style);
}

std::string ZadaDConvertTimeToDate(double time, AgeStyle style, bool useServerTime)
{
	// A time still to come has a negative age, so it ends up here as well and is told as 0
	// seconds.
	if (double age = ageOf(time, useServerTime); age < 2 * day)
		return ZadaDConverSecondToDate(age, style);
	auto at = static_cast<int64_t>(time);
	return ZadaDConvertFormatTime(at, dateOf(at).year == ZadaDNowDate().year ? "%m-%d" : "%Y-%m-%d");
}

std::string ZadaDChatTimeFormat(double lastActiveTime, bool useInterval)
{
	// With useInterval the argument is already an age. From 30 days on the number stays 1, however
	// long it has been.
	int64_t age = whole(useInterval ? lastActiveTime : ageOf(lastActiveTime, true));
	if (age >= 30 * day)
		return textWith(810084, "num", 1);
	if (age >= day)
		return textWith(810083, "num", age / day);
	if (age >= hour)
		return textWith(810082, "num", age / hour);
	return age >= minute ? textWith(810081, "num", age / minute) : i18n(810093);
}

std::string GetTimeText(double countdown, std::optional<double> timestamp)
{
	if (timestamp)
		countdown = *timestamp - double(serviceFunctions::systemTime());
	// From the largest unit down, the first that fits at least once is used. Less than a second
	// fits none and is told as 1 second.
	for (auto [size, text] : {std::pair{30 * day, 320007}, {day, 320008}, {hour, 320009}, {minute, 320010}, {int64_t(1), 320011}})
		if (whole(countdown) >= size)
			return std::to_string(whole(countdown) / size) + i18n(text);
	return "1" + i18n(320011);
}

std::string ZadaDConvertFormatTime(int64_t time, std::string_view pattern)
{
	return formatDate(pattern, time);
}

Date ZadaDNowDate()
{
	return dateOf(serviceFunctions::deviceTime());
}

int64_t ZadaDTodayLeftSeconds()
{
	int64_t now = serviceFunctions::systemTime();
	Date today = dateOf(now);
	// The next midnight less now. On the last day of a month day + 1 doesn't exist, so this relies
	// on timeOf() to carry 32 January over to February.
	return timeOf({.year = today.year, .month = today.month, .day = today.day + 1}) - now;
}

int ZadaDGetDayPeriod()
{
	int at = dateOf(serviceFunctions::systemTime()).hour;
	// The night goes over midnight, so both its ends are tested first; after that each test needs
	// only its upper limit.
	return at < 4 || at >= 20 ? gDay::DAY_NIGHT : at < 6 ? gDay::DAY_DAWN : at < 18 ? gDay::DAY_TIME : gDay::DAY_DUSK;
}

} // namespace game
