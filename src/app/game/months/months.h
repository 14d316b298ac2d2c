#pragma once

#include "engine/base/Enum.h"
#include "engine/base/Value.h"

#include <string_view>
#include <vector>

// What the screens of the themed months share. There is one class a screen for all themes; each theme has its own name for it
// (ActivityMonthlyDef), by which the class knows whose month it shows.
namespace game::months {

// Red dots. Tasks may be narrowed to those of a tab.
ENUM(Dot, TASKS = 16201, CHEST); // both together: gOfferHint::THEMED_MONTH

constexpr int presents = 9; // the tab of tasks that are the presents of the days; it has a box of its own
constexpr int tabs = 3;     // the others

constexpr double patience = 1.5; // seconds after a tap until the same thing can be asked for again: it may have been refused

extern const std::vector<const char *> changes; // messages after which a month may look otherwise

int themeOf(std::string_view viewName); // its event's id; 0: it is no month's screen
Value rowOf(int activityID);            // of activity_monthly: {name, story, scene, card, avatar, box...}
bool isRunning(int activityID);         // it has begun, and still gives its rewards

} // namespace game::months
