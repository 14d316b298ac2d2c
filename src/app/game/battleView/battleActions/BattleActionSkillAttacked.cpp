#include "app/game/battleView/battleActions/BattleActionAttackBase.h"

namespace game {

namespace {

struct BattleActionSkillAttacked : BattleActionAttackedBase {};

const BattleActionClass<BattleActionSkillAttacked> entry{"BattleActionSkillAttacked"};

} // namespace

} // namespace game
