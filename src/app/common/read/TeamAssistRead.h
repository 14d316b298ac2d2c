#pragma once

#include "engine/base/Value.h"

#include <vector>

// What may be asked for when somebody wants a team.
namespace game::TeamAssistRead {

constexpr int withoutItems = 3; // a team type whose fights know none

std::vector<int> getEnvironment(); // team types, as they are offered
Value getTypeCfg(int teamType);    // {name, icon [frame, percent], recordBg, recordTitleBg}, or nothing
std::vector<int> getStar();        // how rare heroes may be at most
int getMessageLimit();             // letters

} // namespace game::TeamAssistRead
