/*
 * Registers an action under its own name that plays just as BattleActionGroupBase does.
 */
#include "app/game/battleView/battleActions/BattleActionGroupBase.h"

namespace game {

namespace {

struct BattleActionItemSkillGroup : BattleActionGroupBase {};

const BattleActionClass<BattleActionItemSkillGroup> battleActionItemSkillGroupEntry{"BattleActionItemSkillGroup"};

} // namespace

} // namespace game
