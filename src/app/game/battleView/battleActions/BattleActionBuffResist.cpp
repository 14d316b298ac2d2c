#include "app/game/battleView/battleActions/BattleAction.h"

namespace game {

namespace {

struct BattleActionBuffResist : BattleAction {}; // nothing is seen of it

const BattleActionClass<BattleActionBuffResist> entry{"BattleActionBuffResist"};

} // namespace

} // namespace game
