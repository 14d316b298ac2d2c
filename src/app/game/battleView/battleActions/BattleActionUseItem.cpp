#include "app/game/battleView/battleActions/BattleAction.h"

namespace game {

namespace {

// A thing is used in the battle: what its skill does follows as this action's children.
struct BattleActionUseItem : BattleAction {};

const BattleActionClass<BattleActionUseItem> battleActionUseItemEntry{"BattleActionUseItem"};

} // namespace

} // namespace game
