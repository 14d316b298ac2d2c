#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/common/ui/UIMgr.h"
#include "app/game/battleView/BattleResultView.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "server/ServerEnum.h"

namespace game {

namespace {

// All heroes have fallen: the banner, and the rules are told that it is over.
struct BattleActionRebirthCheck : BattleAction {
	Flow<> tabBattleActionDetail(Context &c) override
	{
		GameBattle &host = *GameBattle::current();
		co_await c.call("tasks", host.tabWaitAllTaskOnBattleRoundDummy());
		BattleResultView::Args args{.battleType = gBattleMgr->getBattleType(), .resultTag = BattleResultEnum::HERO_FELL};
		if (auto view = gUIMgr->show<BattleResultView>(args))
			co_await c.call("close", view->tabWaitClose());
		co_await c.call("over", host.tabSendOver());
	}
};

const BattleActionClass<BattleActionRebirthCheck> entry{"BattleActionRebirthCheck"};

} // namespace

} // namespace game
