#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/game/gameFlow/SystemBoxes.h"

namespace game {

// On the way to the login: a build whose large file comes from Android's store has it fetched when it is missing, and
// uses it. Tells the login screen how far it is. On all other machines there is nothing to do.
Tab tabObbUpdate(SystemBoxes &boxes);

} // namespace game
