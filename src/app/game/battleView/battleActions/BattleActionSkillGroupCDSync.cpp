/*
 * Hands its parameters to the battle's casting, which keeps the counters. It overrides play
 * itself, so there is no detail flow to wait for.
 */
#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/game/battleView/BattleCasting.h"
#include "app/game/battleView/BattleView.h"

namespace game {

namespace {

struct BattleActionSkillGroupCDSync : BattleAction {
	void play() override { battleView->casting->onBattleAction_CDCounterReset(actParam); }
};

const BattleActionClass<BattleActionSkillGroupCDSync> battleActionSkillGroupCDSyncEntry{"BattleActionSkillGroupCDSync"};

} // namespace

} // namespace game
