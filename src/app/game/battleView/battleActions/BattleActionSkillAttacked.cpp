/*
 * Registers an action for the struck side, which plays just as BattleActionAttackedBase does.
 */
#include "app/game/battleView/battleActions/BattleActionAttackBase.h"

namespace game {

namespace {

struct BattleActionSkillAttacked : BattleActionAttackedBase {};

const BattleActionClass<BattleActionSkillAttacked> battleActionSkillAttackedEntry{"BattleActionSkillAttacked"};

} // namespace

} // namespace game
