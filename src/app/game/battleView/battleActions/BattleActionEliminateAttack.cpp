#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/common/gameMessageManager.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/gems/GemBoardView.h"
#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"
#include "app/game/gameFlow/gamePlay/battle/gemClient.h"

namespace game {

namespace {

// One step of an elimination. The board bursts by itself, led by its controller; this waits for its moments: the board's own
// skills start with the first stage, the gems' attacks when all have burst.
struct BattleActionEliminateAttack : BattleAction {
	Flow<> tabBattleActionDetail(Context &c) override
	{
		gemClient &gems = *GameBattle::current()->gemClient;
		if (actParam["flag_GEM_FILL_AFTER_DESTRUCT"])
			gems.msg_ContinueEliminate();
		co_await c.call("s2", gems.tabWaitEliminateAttackExecute(actParam));
		int combo = actParam["combo"].toInt();
		if (combo) {
			gems.updateCombo(combo);
			c.after(0.2, [view = battleView, combo] { view->gemBoardView->updateShowCombo(combo); });
		}
		gems.updateHintGemData(actParam["gem"], actParam["gem2"]);
		send("MESSAGE_BATTLE_BA_ELIMINATE_ATTACK", {{"actParam", actParam}});
		if (!actParam["boomList"]) {
			co_await g_t::delay(0.05);
			co_return;
		}
		c.call("groups", tabProcessSubActions_GemBoardSkillGroup());
		co_await g_t::waitMessage("MESSAGE_BATTLE_GEM_BOOM");
	}

	Tab tabProcessSubActions_GemBoardSkillGroup()
	{
		Value groups = Value::list(), others = Value::list();
		for (const Value &child : actionData["subActions"].items())
			(child["actType"] == int(BattleDef::ActType::GEM_BOARD_SKILL_GROUP) ? groups : others).push(child);
		if (groups.empty())
			return {};
		actionData.set("subActions", others);
		auto isThis = [param = actParam](const Value &message) { return message["actParam"].is(param); };
		return g_t::seq(g_t::select(g_t::waitMessageWithFilter("MESSAGE_BATTLE_GEM_BOOM_STAGE_1", isThis), g_t::delay(10)),
						tabSubActions_Parallel(groups));
	}
};

const BattleActionClass<BattleActionEliminateAttack> battleActionEliminateAttackEntry{"BattleActionEliminateAttack"};

} // namespace

} // namespace game
