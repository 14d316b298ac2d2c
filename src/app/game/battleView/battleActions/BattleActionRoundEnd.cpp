/*
 * Ends a side's round: the board's mask, the battle view and the buffs are dealt with in one
 * detail flow. The buff packs are pulled out of the action's children and started as a flow of
 * their own; what is left stays behind as the children to play in sequence.
 */
#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/gems/GemBoardView.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"

namespace game {

namespace {

// What buffs do at the end of a round starts a tenth of a second apart, the enemies' before the heroes', and runs beside the
// rest.
struct BattleActionRoundEnd : BattleAction {
	void setupSubPerformOrder() override { subPerformOrderType = BattleDef::PerformOrderType::SEQUENCE; }
	Flow<> tabBattleActionDetail(Context &) override
	{
		bool isAttacker = actParam["battleSide"] == BattleDef::BattleSide::ATTACKER;
		if (!isAttacker)
			battleView->gemBoardView->setBoardMaskVisibleWithFade(false, 0.2 * gBattleMgr->getSpeedStatus());
		battleView->onBattleAction_RoundEnd(actParam["round"].toInt(), isAttacker);
		filterBuffTriggerAndPlay();
		co_await g_t::delay(isAttacker ? 0.25 : 0);
	}

	// Sorts by the first target of the pack's first child; at() counts from 1. A defender with
	// index 3 gives 3, an attacker with index 1 gives 101, so the sides stay apart while indices
	// are below 100.
	static int orderOf(const Value &group)
	{
		Value target = group["subActions"].at(1)["actParam"]["targets"].at(1);
		return target["index"].toInt() + (target["battleSide"] == BattleDef::BattleSide::ATTACKER ? 100 : 0);
	}

	void filterBuffTriggerAndPlay()
	{
		std::vector<Value> packs;
		Value others = Value::list();
		for (const Value &child : actionData["subActions"].items())
			if (child["actType"] == int(BattleDef::ActType::BUFF_TRIGGER_GROUP))
				packs.push_back(child);
			else
				others.push(child);
		if (packs.empty())
			return;
		// Without this the packs would still be among the action's children as well as in the flow
		// started below.
		actionData.set("subActions", others);
		std::stable_sort(packs.begin(), packs.end(), [](auto &a, auto &b) { return orderOf(a) < orderOf(b); });
		Value sorted = Value::list();
		for (const Value &pack : packs)
			sorted.push(pack);
		// Not awaited: the detail goes straight on to its own short delay.
		call("sPlayBufferTrigger", g_t::seq(g_t::delay(0.1), tabSubActions_SeqDelay(sorted, 0.1)));
	}
};

const BattleActionClass<BattleActionRoundEnd> battleActionRoundEndEntry{"BattleActionRoundEnd"};

} // namespace

} // namespace game
