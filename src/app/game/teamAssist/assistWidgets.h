#pragma once

#include "app/game/teamAssist/assistTeam.h"
#include "engine/node/View.h"
#include "engine/text/Label.h"
#include "engine/widget/EditBox.h"

namespace game::assist {

// The heroes of a team in hero1 to hero5; where nobody stands, the place itself is seen.
void showHeads(const View &on, const Value &party);

// A word to a team, or to who is asked for one: the label tells how many letters it may still have.
void limitMessage(EditBox &edit, const Ref<Label> &left);

} // namespace game::assist
