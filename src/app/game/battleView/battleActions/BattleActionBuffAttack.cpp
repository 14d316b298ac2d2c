#include "app/game/battleView/battleActions/BattleActionAttackBase.h"

namespace game {

namespace {

struct BattleActionBuffAttack : BattleActionAttackBase {};

const BattleActionClass<BattleActionBuffAttack> entry{"BattleActionBuffAttack"};

} // namespace

} // namespace game
