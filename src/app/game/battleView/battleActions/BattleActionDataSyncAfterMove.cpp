#include "app/game/battleView/battleActions/BattleAction.h"

namespace game {

namespace {

struct BattleActionDataSyncAfterMove : BattleAction {}; // taken over when the tree arrives

const BattleActionClass<BattleActionDataSyncAfterMove> entry{"BattleActionDataSyncAfterMove"};

} // namespace

} // namespace game
