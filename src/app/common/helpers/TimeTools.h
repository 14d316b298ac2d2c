#pragma once

#include "app/common/helpers/serviceFunctions.h"
#include "app/common/helpers/timeTexts.h"

// Days and weeks as features count them: by the server's time, a day begins at midnight in UTC, a week on Monday.
namespace game::TimeTools {

using Time = serviceFunctions::Time;
inline constexpr Time ONEMINUTE = 60, ONEHOUR = 60 * ONEMINUTE, ONEDAY = 24 * ONEHOUR;

inline std::string GetRemainTimeAgoStr(double seconds) // "5 minutes ago"
{
	return ZadaDConverSecondToDate(seconds, {.isPast = true});
}

inline Time today() // as the server numbers its days
{
	return serviceFunctions::systemTime() / ONEDAY;
}

inline Time ConversionTimeToTime_TomorrowZero(Time time) // the midnight after it
{
	return serviceFunctions::getTodayZeroHourUTC(time) + ONEDAY;
}

inline Time ConversionTimeToTime_NextWeekZero(Time time) // the Monday after it
{
	Time today = serviceFunctions::getTodayZeroHourUTC(time);
	constexpr Time firstMonday = 4 * ONEDAY, week = 7 * ONEDAY; // 1970 began on a Thursday
	Time passed = ((today - firstMonday) % week + week) % week;
	return today - passed + week;
}

} // namespace game::TimeTools
