/*
 * Brings one side's team onto the field and lasts until it has entered. The gem board is blocked
 * first and stays so when this ends; BattleActionRoundBegin lifts the block once an attacker's
 * round begins.
 */
#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/game/battleView/BattleControls.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/BattleWaves.h"

namespace game {

namespace {

struct BattleActionTeamEnter : BattleAction {
	Flow<> tabBattleActionDetail(Context &c) override
	{
		battleView->controls->enableInputBlockGemBoard();
		std::string side = actParam["battleSide"].toText();
		int battleCount = actParam["battleCount"].toInt();
		battleView->updateBattleConfig(actParam["teamConfig"], side);
		BattleWaves &waves = *battleView->waves;
		// Any side but DEFENDER enters as the attackers.
		Tab enter = side == BattleDef::BattleSide::DEFENDER ? waves.tabDefenderTeamEnter(battleCount)
															: waves.tabAttackerTeamEnter(battleCount);
		co_await c.call("s2", enter);
	}
};

const BattleActionClass<BattleActionTeamEnter> battleActionTeamEnterEntry{"BattleActionTeamEnter"};

} // namespace

} // namespace game
