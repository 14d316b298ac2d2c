#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"
#include "app/game/gameFlow/gamePlay/battle/gemClient.h"

namespace game {

namespace {

struct BattleActionGemRoundPointsSync : BattleAction {
	Flow<> tabBattleActionDetail(Context &c) override
	{
		gemClient &gems = *GameBattle::current()->gemClient;
		gems.gemBoard.isOperation = true;
		co_await c.call("s2", gems.tabChangeGemRoundPoints(actParam["roundPointChangeGems"]));
		gems.gemBoard.isOperation = false;
	}
};

const BattleActionClass<BattleActionGemRoundPointsSync> battleActionGemRoundPointsSyncEntry{"BattleActionGemRoundPointsSync"};

} // namespace

} // namespace game
