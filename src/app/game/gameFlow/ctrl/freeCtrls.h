#pragma once

#include "app/common/tabMachine/Tab.h"

namespace game {

// Empties all controllers and takes them out of use, the way to the login's too. Each is there again after its next stage; until
// then ctrl<T>() gives it empty, hasCtrl<T>() is false, and a request through one that somebody has kept is an error that names
// it. A logout is enough for another player: this is for who wants to begin with nothing.
Tab tabFreeCtrls();

} // namespace game
