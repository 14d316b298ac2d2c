/*
 * Shuffles the gem board and then either lets the gems burst on or gives the board back. The
 * battle view is told last, when the shuffle is over.
 */
#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/game/battleView/BattleView.h"
#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"
#include "app/game/gameFlow/gamePlay/battle/gemClient.h"

namespace game {

namespace {

struct BattleActionEffectBoardReset : BattleAction {
	Flow<> tabBattleActionDetail(Context &c) override
	{
		gemClient &gems = *GameBattle::current()->gemClient;
		// Set before the wait and decided anew after it, so that the board counts as busy during
		// the whole shuffle.
		gems.gemBoard.isOperation = true;
		gems.updateHintGemData(actParam["gem"], actParam["gem2"]);
		co_await c.call("s2", gems.tabShuffle(0.5, actParam["shuffleMoveList"], actParam["allGemList"]));
		// True keeps the board busy for the bursts that follow; false frees it here.
		gems.gemBoard.isOperation = actParam["nextBoomAfterShuffle"].toBool();
		if (gems.gemBoard.isOperation) // not sooner: the player's last move may still burst gems when the tree arrives
			gems.msg_ContinueEliminate();
		battleView->onBattleAction_EffectBoardReset(actParam);
	}
};

const BattleActionClass<BattleActionEffectBoardReset> battleActionEffectBoardResetEntry{"BattleActionEffectBoardReset"};

} // namespace

} // namespace game
