/*
 * Closes a wave in a fixed order: the view is told, what other features insert is played, and the
 * host finishes the wave.
 */
#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/game/battleView/BattleView.h"
#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"

namespace game {

namespace {

struct BattleActionBattleEnd : BattleAction {
	Flow<> tabBattleActionDetail(Context &c) override
	{
		battleView->onBattleAction_BattleEnd();
		co_await c.call("s4", tabInsertion("BATTLE_END"));
		co_await c.call("s6", GameBattle::current()->tabFinishBattleWave());
		// Meant for the battle to come: a battleCount of 1 passes 2.
		GameBattle::current()->processResBeforeBattle(actParam["battleCount"].toInt() + 1);
		co_await g_t::delay(0.05);
	}
};

const BattleActionClass<BattleActionBattleEnd> battleActionBattleEndEntry{"BattleActionBattleEnd"};

} // namespace

} // namespace game
