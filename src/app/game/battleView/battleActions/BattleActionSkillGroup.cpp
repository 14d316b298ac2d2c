/*
 * Registers an action under its own name that plays just as BattleActionGroupBase does.
 */
#include "app/game/battleView/battleActions/BattleActionGroupBase.h"

namespace game {

namespace {

struct BattleActionSkillGroup : BattleActionGroupBase {};

const BattleActionClass<BattleActionSkillGroup> battleActionSkillGroupEntry{"BattleActionSkillGroup"};

} // namespace

} // namespace game
