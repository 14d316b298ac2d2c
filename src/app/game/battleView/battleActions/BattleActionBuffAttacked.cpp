/*
 * Registers the node of a target struck by a buff; its parts play in sequence.
 */
#include "app/game/battleView/battleActions/BattleActionAttackBase.h"

namespace game {

namespace {

struct BattleActionBuffAttacked : BattleActionAttackedBase {};

const BattleActionClass<BattleActionBuffAttacked> battleActionBuffAttackedEntry{"BattleActionBuffAttacked"};

} // namespace

} // namespace game
