#include "app/game/battleView/battleActions/BattleActionGroupBase.h"

namespace game {

namespace {

struct BattleActionGemBoardSkillGroup : BattleActionGroupBase {};

const BattleActionClass<BattleActionGemBoardSkillGroup> battleActionGemBoardSkillGroupEntry{"BattleActionGemBoardSkillGroup"};

} // namespace

} // namespace game
