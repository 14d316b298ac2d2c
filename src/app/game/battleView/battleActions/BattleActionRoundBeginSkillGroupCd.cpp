#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/game/battleView/BattleCasting.h"
#include "app/game/battleView/BattleView.h"

namespace game {

namespace {

struct BattleActionRoundBeginSkillGroupCd : BattleAction {
	void play() override { battleView->casting->onBattleAction_CDCounterReset(actParam); }
};

const BattleActionClass<BattleActionRoundBeginSkillGroupCd> entry{"BattleActionRoundBeginSkillGroupCd"};

} // namespace

} // namespace game
