/*
 * Moves a reminder that falls into the quiet hours to their end, and leaves others as they are.
 */
#include "app/game/gameFlow/sdk/noticeModule.h"

#include "engine/files/Codes.h"
#include "engine/files/localSettingRead.h"

namespace game::NoticeModule {

static int secondOfDay(int64_t time)
{
	Date date = dateOf(time);
	return (date.hour * 60 + date.min) * 60 + date.sec;
}

double checkTime(double delay, int64_t now)
{
	auto setting = [](const char *name) {
		return localSettings().getItem(std::string("System:GameMessageView:NoDisturb") + name);
	};
	if (!setting("-bool").toBool())
		return delay;
	int64_t due = now + int64_t(delay);
	int at = secondOfDay(due), start = secondOfDay(setting("Start-integer").toWhole()),
		end = secondOfDay(setting("End-integer").toWhole());
	// Both ends count as quiet. With 22:00 to 7:00, start is greater than end, so 23:00 passes the
	// first test and 2:00 the second.
	bool isOverMidnight = start > end, isQuiet = isOverMidnight ? at >= start || at <= end : at >= start && at <= end;
	if (!isQuiet)
		return delay;
	Date over = dateOf(due);
	// Due at 23:00, the end lies on the next day; due at 2:00, on the same day.
	over.day += isOverMidnight && at >= start;
	over.hour = end / 3600;
	over.min = end / 60 % 60;
	over.sec = end % 60;
	return double(timeOf(over) - now);
}

} // namespace game::NoticeModule
