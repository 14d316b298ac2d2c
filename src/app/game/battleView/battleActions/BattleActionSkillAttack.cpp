/*
 * Registers an action under its own name that plays just as BattleActionAttackBase does.
 */
#include "app/game/battleView/battleActions/BattleActionAttackBase.h"

namespace game {

namespace {

struct BattleActionSkillAttack : BattleActionAttackBase {};

const BattleActionClass<BattleActionSkillAttack> battleActionSkillAttackEntry{"BattleActionSkillAttack"};

} // namespace

} // namespace game
