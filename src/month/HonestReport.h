#pragma once

#include "battle/BattleReplay.h"
#include "server/World.h"

namespace month {

// What an honest client reports of a fight that the server has let begin. It plays by itself to its end, or gives up at once.
// itemID: a thing that it uses first.
engine::Value honestReport(server::World &world, const battle::Fight &fight, bool givesUp = false, int itemID = 0);

} // namespace month
