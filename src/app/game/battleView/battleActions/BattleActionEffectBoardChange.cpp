#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/game/battleView/BattleView.h"
#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"
#include "app/game/gameFlow/gamePlay/battle/gemClient.h"

namespace game {

namespace {

struct BattleActionEffectBoardChange : BattleAction {
	Flow<> tabBattleActionDetail(Context &c) override
	{
		gemClient &gems = *GameBattle::current()->gemClient;
		gems.gemBoard.isOperation = true;
		co_await c.call("s2", gems.tabChangeGemAttribute(actParam["changeList"], actParam["allGemList"]));
		if (actParam["resetAfterChange"].toBool()) // which runs beside this one, and frees the board at its end
			co_return;
		gems.gemBoard.isOperation = actParam["nextBoomAfterChange"].toBool();
		if (gems.gemBoard.isOperation) // not sooner: the player's last move may still burst gems when the tree arrives
			gems.msg_ContinueEliminate();
		battleView->onBattleAction_EffectBoardChange(actParam);
	}
};

const BattleActionClass<BattleActionEffectBoardChange> battleActionEffectBoardChangeEntry{"BattleActionEffectBoardChange"};

} // namespace

} // namespace game
