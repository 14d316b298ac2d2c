#pragma once

#include "engine/base/Value.h"

// Who comes to the throne hall with which trouble, and the rules of it. Unknown ids have nothing.
namespace game::reportRead {

Value getConfigCfg();                  // {times, interval, wise, normalText, emptyText...}
Value getEventCfg(int64_t eventID);    // {quality, showID, text, choices: [{text, result, cost, reward, next}]}
Value getEventPerson(int64_t eventID); // {nameID, roleImgeID}

} // namespace game::reportRead
