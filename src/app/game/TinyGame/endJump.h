#pragma once

#include "engine/base/Value.h"

namespace game {

using engine::Value;

// Where a small game leads when it is over: a page, or the castle. Who has been logged out meanwhile comes to the login.
void jumpAfterTinyGame(const Value &jumpID, const Value &jumpParam);

} // namespace game
