#pragma once

#include "app/game/teamAssist/assistTeam.h"
#include "engine/node/View.h"

namespace game::assist {

// The heroes of a team in hero1 to hero5; where nobody stands, the place itself is seen.
void showHeads(const View &on, const Value &party);

void putChatAway(); // a screen was opened by one of its cards

} // namespace game::assist
