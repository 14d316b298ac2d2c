#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"
#include "app/game/gameFlow/gamePlay/battle/gemClient.h"

namespace game {

namespace {

struct BattleActionGemChangeKindType : BattleAction {
	Flow<> tabBattleActionDetail(Context &c) override
	{
		const Value &gem = actParam["gem"];
		Value changed = Value::table({{"row", gem["row"]}, {"col", gem["col"]}, {"gemKindType", actParam["kindType"]}});
		co_await c.call("s2", GameBattle::current()->gemClient->tabGemChangeKindType(changed));
	}
};

const BattleActionClass<BattleActionGemChangeKindType> battleActionGemChangeKindTypeEntry{"BattleActionGemChangeKindType"};

} // namespace

} // namespace game
