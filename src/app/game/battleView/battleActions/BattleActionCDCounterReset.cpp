/*
 * Hands the node's whole record to the casting part of the battle view, which does the work;
 * nothing is read from it here.
 */
#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/game/battleView/BattleCasting.h"
#include "app/game/battleView/BattleView.h"

namespace game {

namespace {

struct BattleActionCDCounterReset : BattleAction {
	void play() override { battleView->casting->onBattleAction_CDCounterReset(actParam); }
};

const BattleActionClass<BattleActionCDCounterReset> battleActionCDCounterResetEntry{"BattleActionCDCounterReset"};

} // namespace

} // namespace game
