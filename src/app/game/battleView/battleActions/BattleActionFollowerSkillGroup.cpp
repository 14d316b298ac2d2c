#include "app/game/battleView/battleActions/BattleActionGroupBase.h"

namespace game {

namespace {

struct BattleActionFollowerSkillGroup : BattleActionGroupBase {};

const BattleActionClass<BattleActionFollowerSkillGroup> entry{"BattleActionFollowerSkillGroup"};

} // namespace

} // namespace game
