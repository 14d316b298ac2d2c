#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/game/battleView/BattleLogs.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/BattleWaves.h"

namespace game {

namespace {

struct BattleActionGemBoard : BattleAction {
	Flow<> tabBattleActionDetail(Context &c) override
	{
		BattleLogs::tell([this] { return actionData.dump(); });
		co_await c.call("s2", battleView->waves->tabActualWaveBegan(actParam));
	}
};

const BattleActionClass<BattleActionGemBoard> battleActionGemBoardEntry{"BattleActionGemBoard"};

} // namespace

} // namespace game
