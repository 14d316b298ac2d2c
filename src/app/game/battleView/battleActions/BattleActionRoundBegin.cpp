#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/common/gameMessageManager.h"
#include "app/game/battleView/BattleControls.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/gems/GemBoardView.h"

namespace game {

namespace {

struct BattleActionRoundBegin : BattleAction {
	void setupSubPerformOrder() override { subPerformOrderType = BattleDef::PerformOrderType::SEQUENCE; }
	Flow<> tabBattleActionDetail(Context &) override
	{
		bool isAttacker = actParam["battleSide"] == BattleDef::BattleSide::ATTACKER;
		if (isAttacker) {
			battleView->controls->disableInputBlockGemBoard();
			send("MESSAGE_BATTLE_BA_ROUNDBEGIN_ATTACKER");
		} else {
			battleView->gemBoardView->setBoardMaskVisibleWithFade(true);
			send("MESSAGE_BATTLE_BA_ROUNDBEGIN_DEFENDER");
		}
		battleView->onBattleAction_RoundBegin(actParam["round"].toInt(), isAttacker);
		co_await g_t::delay(0);
	}
};

const BattleActionClass<BattleActionRoundBegin> entry{"BattleActionRoundBegin"};

} // namespace

} // namespace game
