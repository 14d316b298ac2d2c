#include "app/game/battleView/battleActions/BattleActionGroupBase.h"

namespace game {

namespace {

struct BattleActionFieldSkillGroup : BattleActionGroupBase {};

const BattleActionClass<BattleActionFieldSkillGroup> entry{"BattleActionFieldSkillGroup"};

} // namespace

} // namespace game
