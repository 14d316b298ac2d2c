#pragma once

#include "app/common/tabMachine/vandoContext.h"

namespace game {

// The context of an event that is played. It has no steps of its own.
class GameActivity : public vandoContext {};

} // namespace game
