#pragma once

#include "engine/base/Enum.h"

// Events and offers that the activity center lists.
namespace game {

// Their red dots; those of the first purchase and of the chest's two buttons stand in gHintType.
ENUM(gOfferHint, CYCLE_TIME = 13303, LIMITED_TIME = 15101, ACTIVITY_CENTER = 15201, THEMED_MONTH = 16203);

// Where a row of activity_center takes its time from, besides gActivitySource: any event of the calendar.
inline constexpr int activitySourceCalendar = 4;

} // namespace game
