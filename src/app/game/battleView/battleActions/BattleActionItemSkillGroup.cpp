#include "app/game/battleView/battleActions/BattleActionGroupBase.h"

namespace game {

namespace {

struct BattleActionItemSkillGroup : BattleActionGroupBase {};

const BattleActionClass<BattleActionItemSkillGroup> entry{"BattleActionItemSkillGroup"};

} // namespace

} // namespace game
