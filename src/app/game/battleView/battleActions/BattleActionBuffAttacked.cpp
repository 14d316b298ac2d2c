#include "app/game/battleView/battleActions/BattleActionAttackBase.h"

namespace game {

namespace {

struct BattleActionBuffAttacked : BattleActionAttackedBase {};

const BattleActionClass<BattleActionBuffAttacked> entry{"BattleActionBuffAttacked"};

} // namespace

} // namespace game
