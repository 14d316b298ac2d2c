#include "app/game/battleView/battleActions/BattleAction.h"

namespace game {

namespace {

// Shows nothing yet: enemies who strike in the next round would seem about to strike in this one. They count on when all have
// moved, by BattleActionSkillGroupCDSync.
struct BattleActionRoundBeginSkillGroupCd : BattleAction {};

const BattleActionClass<BattleActionRoundBeginSkillGroupCd> battleActionRoundBeginSkillGroupCdEntry{
	"BattleActionRoundBeginSkillGroupCd"};

} // namespace

} // namespace game
