#pragma once

#include "server/Calendar.h"

namespace test {

// An event at one of its stages; it begins if it isn't on.
inline void bringToStage(server::Calendar &calendar, int activityID, int stage)
{
	if (!calendar.activity(activityID))
		calendar.start(activityID);
	while (calendar.activity(activityID)->stageCurrent != stage)
		calendar.nextStage(activityID);
}

} // namespace test
