#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"
#include "app/game/gameFlow/gamePlay/battle/gemClient.h"

namespace game {

namespace {

struct BattleActionGemRoundPointsSync : BattleAction {
	Flow<> tabBattleActionDetail(Context &c) override
	{
		gemClient &gems = *GameBattle::current()->gemClient;
		while (gems.isBusy()) // a board that is being shuffled has its gems elsewhere
			co_await g_t::delay(0);
		gems.gemBoard.isOperation = true;
		co_await c.call("s2", gems.tabChangeGemRoundPoints(actParam["roundPointChangeGems"]));
		gems.gemBoard.isOperation = false;
	}
};

const BattleActionClass<BattleActionGemRoundPointsSync> battleActionGemRoundPointsSyncEntry{"BattleActionGemRoundPointsSync"};

} // namespace

} // namespace game
