#pragma once

#include "engine/base/Value.h"

#include <vector>

// The buttons of the main screen, and by them the names of the game's systems.
namespace game::mainUIRead {

Value getCfg(int id); // of a system, or of an activity: {systemID, name, icon, group, priority, ...}; or nothing
std::vector<int> getActivities(const Value &row); // while one of them is on, the button is there
Value getBtnName(int id);                         // a deferred text; "" when there is none
std::vector<Value> getGroup(int group);           // the rows of one place on the screen, the first ones first

} // namespace game::mainUIRead
