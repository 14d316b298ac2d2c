#pragma once

#include "engine/base/Value.h"

#include <optional>

// The passes of seasonal events.
namespace game::seasonBattlePassRead {

Value getTargetCfgs(int seasonClass); // [{ID, pointAim, reward1, reward2, reward3}...], by their points
std::optional<int> getTypeByGiftID(int seasonClass, int64_t goodsId); // the track that it opens: BattlePassGiftType
int64_t getGiftID(int seasonClass, int giftType);                     // the goods that open a track; 0: it is free

} // namespace game::seasonBattlePassRead
