/*
 * Opens a wave: the host's wave flow is started, the battle view is told while it runs, and only
 * then is its end awaited. The children come after that, one after another.
 */
#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/game/battleView/BattleView.h"
#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"

namespace game {

namespace {

struct BattleActionBattleBegin : BattleAction {
	void setupSubPerformOrder() override { subPerformOrderType = BattleDef::PerformOrderType::SEQUENCE; }
	Flow<> tabBattleActionDetail(Context &c) override
	{
		int battleCount = actParam["battleCount"].toInt();
		auto wave = c.call("s2", GameBattle::current()->tabNextBattleWave(battleCount));
		battleView->onBattleAction_BattleBegin(battleCount);
		co_await wave;
	}
};

const BattleActionClass<BattleActionBattleBegin> battleActionBattleBeginEntry{"BattleActionBattleBegin"};

} // namespace

} // namespace game
