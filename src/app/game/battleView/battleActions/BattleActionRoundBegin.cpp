#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/common/gameMessageManager.h"
#include "app/game/battleView/BattleControls.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/gems/GemBoardView.h"
#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"
#include "app/game/gameFlow/gamePlay/battle/gemClient.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"

namespace game {

namespace {

// The field, or somebody, is about to change the board: until then it isn't the one that the rules know.
bool changesBoard(const Value &node)
{
	int kind = node["actType"].toInt();
	if (kind == BattleDef::ActType::EFFECT_BOARD_CHANGE || kind == BattleDef::ActType::EFFECT_BOARD_RESET)
		return true;
	for (const Value &child : node["subActions"].items())
		if (changesBoard(child))
			return true;
	return false;
}

struct BattleActionRoundBegin : BattleAction {
	void setupSubPerformOrder() override { subPerformOrderType = BattleDef::PerformOrderType::SEQUENCE; }
	Flow<> tabBattleActionDetail(Context &) override
	{
		bool isAttacker = actParam["battleSide"] == BattleDef::BattleSide::ATTACKER;
		if (isAttacker && changesBoard(actionData)) {
			gemClient &gems = *GameBattle::current()->gemClient;
			while (gems.isBusy()) // it would open the board at its end
				co_await g_t::delay(0);
			gems.gemBoard.isOperation = true;
		}
		if (isAttacker) {
			battleView->controls->disableInputBlockGemBoard();
			send("MESSAGE_BATTLE_BA_ROUNDBEGIN_ATTACKER");
		} else {
			battleView->gemBoardView->setBoardMaskVisibleWithFade(true, 0.2 * gBattleMgr->getSpeedStatus()); // or it would flash
			send("MESSAGE_BATTLE_BA_ROUNDBEGIN_DEFENDER");
		}
		battleView->onBattleAction_RoundBegin(actParam["round"].toInt(), isAttacker);
		co_await g_t::delay(0);
	}
};

const BattleActionClass<BattleActionRoundBegin> battleActionRoundBeginEntry{"BattleActionRoundBegin"};

} // namespace

} // namespace game
