#pragma once

#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityCycleTimeCtrl.h"

namespace game {

// What the screens of the event's chest show alike.
Value cycleTimeLeft(int groupID);  // a deferred text: until it begins, until deeds count no more, or that it is over
bool isCycleSettled(int groupID);  // deeds count no more
Value cycleEventRule(int eventID); // what a deed brings
int64_t cyclePointsOf(int64_t total, const Value &event); // each full count of a deed is worth its score

} // namespace game
