#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"
#include "app/game/gameFlow/gamePlay/battle/gemClient.h"

namespace game {

namespace {

struct BattleActionGemFillAfterDestruct : BattleAction {
	Flow<> tabBattleActionDetail(Context &c) override
	{
		gemClient &gems = *GameBattle::current()->gemClient;
		gems.updateHintGemData(actParam["gem"], actParam["gem2"]);
		co_await c.call("s2", gems.tabFillAfterDestruct(actParam["allGemList"]));
		if (!actParam["shuffleMoveList"].empty())
			co_await c.call("s4", gems.tabShuffle(0.5, actParam["shuffleMoveList"], actParam["newGemList"]));
	}
};

const BattleActionClass<BattleActionGemFillAfterDestruct> battleActionGemFillAfterDestructEntry{
	"BattleActionGemFillAfterDestruct"};

} // namespace

} // namespace game
