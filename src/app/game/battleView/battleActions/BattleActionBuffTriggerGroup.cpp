#include "app/game/battleView/battleActions/BattleActionGroupBase.h"

namespace game {

namespace {

struct BattleActionBuffTriggerGroup : BattleActionGroupBase {};

const BattleActionClass<BattleActionBuffTriggerGroup> entry{"BattleActionBuffTriggerGroup"};

} // namespace

} // namespace game
