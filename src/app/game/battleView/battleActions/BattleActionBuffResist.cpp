#include "app/game/battleView/battleActions/BattleAction.h"

namespace game {

namespace {

struct BattleActionBuffResist : BattleAction {}; // nothing is seen of it

const BattleActionClass<BattleActionBuffResist> battleActionBuffResistEntry{"BattleActionBuffResist"};

} // namespace

} // namespace game
