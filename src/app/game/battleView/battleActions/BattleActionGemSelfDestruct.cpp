#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"
#include "app/game/gameFlow/gamePlay/battle/gemClient.h"

namespace game {

namespace {

struct BattleActionGemSelfDestruct : BattleAction {
	Flow<> tabBattleActionDetail(Context &c) override
	{
		Value cell = Value::table({{"row", actParam["gemRow"]}, {"col", actParam["gemCol"]}});
		co_await c.call("s2", GameBattle::current()->gemClient->tabGemSelfDestruct(cell));
	}
};

const BattleActionClass<BattleActionGemSelfDestruct> battleActionGemSelfDestructEntry{"BattleActionGemSelfDestruct"};

} // namespace

} // namespace game
