#pragma once

#include "engine/files/Codes.h"

#include <optional>
#include <string>

// Times as players read them. Dates are those of the device's time zone.
namespace game {

// --- how long
// A countdown's text: minutes and seconds, hours and minutes, or days and hours.
std::string ZadaDGetRemainTimeString(double seconds);
// "01:01:01", with whole days before it. Who shows them apart takes the parts, each of two digits.
struct ClockParts {
	int64_t d = 0;
	std::string h, m, s;
};
std::string ZadaDConvertSecondToString(double seconds, ClockParts *parts = nullptr);
std::string ZadaDConvertSecondToStringNoDay(double seconds);       // "100:00:00"
std::string ZadaDConvertSecondToStringNoDayNoHour(double seconds); // "01:15"; hours when there are any
struct DayAndHours {
	int64_t days, seconds, hours; // left over after the days; all the hours
	bool operator==(const DayAndHours &) const = default;
};
DayAndHours ZadaDConverSecondToDayAndHours(int64_t seconds); // of exactly a day all seconds are left over

// --- how long ago
struct AgeStyle {
	bool isEnglish = false; // "12m"
	bool isPast = false;    // "12m ago"
};
std::string ZadaDConverSecondToDate(double seconds, AgeStyle style = {});
std::string ZadaDConverSecondToDateByTime(double time, AgeStyle style = {}, bool useServerTime = false);
std::string ZadaDConvertTimeToDate(double time, AgeStyle style = {}, bool useServerTime = false); // after two days its date
std::string ZadaDChatTimeFormat(double lastActiveTime, bool useInterval = false); // with useInterval these are the seconds since
// The largest unit alone, "3 days": of these seconds, or until that moment of the server's clock.
std::string GetTimeText(double countdown, std::optional<double> timestamp = {});

// --- when
std::string ZadaDConvertFormatTime(int64_t time, std::string_view pattern = "%Y-%m-%d %H:%M:%S");
inline std::string ZadaDConvertTimeToYear(int64_t time)
{
	return ZadaDConvertFormatTime(time, "%Y-%m-%d");
}
inline Date ZadaDTimeToDate(int64_t time)
{
	return dateOf(time);
}
inline int64_t ZadaDDateToTime(const Date &date)
{
	return timeOf(date);
}
Date ZadaDNowDate();             // of the device's clock
int64_t ZadaDTodayLeftSeconds(); // to the next midnight
int ZadaDGetDayPeriod();         // gDay

} // namespace game
