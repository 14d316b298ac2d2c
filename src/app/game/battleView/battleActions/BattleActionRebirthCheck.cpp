#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/common/localized/i18n.h"
#include "app/common/read/battleRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/game/battleView/BattleControls.h"
#include "app/game/battleView/BattleLimits.h"
#include "app/game/battleView/BattleLogs.h"
#include "app/game/battleView/BattleUtil.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/result/BattleResultView.h"
#include "app/game/battleView/result/RewardView.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/BattleBaseCtrl.h"
#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "engine/base/AtEnd.h"
#include "server/BattleEnum.h"

namespace game {

namespace {

// All heroes have fallen: the banner, then the offer to revive them, where the kind of battle allows it. The rules learn
// whether they fight on or it is over.
struct BattleActionRebirthCheck : BattleAction {
	Flow<> tabBattleActionDetail(Context &c) override
	{
		BattleLogs::tell([this] { return actionData.dump(); });
		GameBattle &host = *GameBattle::current();
		co_await c.call("tasks", host.tabWaitAllTaskOnBattleRoundDummy());
		co_await g_t::delay(0.75);
		battleView->closeAllOtherPanel(); // a battle that was stopped has something to ask now
		bool isOffered =
			battleRead::battleConfig_get_reviveCount(gBattleMgr->getBattleType()) > 0 && !gBattleMgr->getIsLocalBattle();
		bool isLastRound = actParam["isLastRound"].toBool(); // nobody pays for heroes who have no move left
		if (isOffered && isLastRound) {
			gBattleMgr->markFailRoundLimit();
			co_await c.call("over", host.tabSendOver());
			co_return;
		}
		Value showData = Value::table({{"isShowResultView", true}}); // who steps in may switch it off
		co_await c.call("before", BattleUtil::tabFlowControlWait(BattleDef::FlowControl::Before_RebirthCheck, showData));
		BattleResultView::Args args{.battleType = gBattleMgr->getBattleType(), .resultTag = BattleResultEnum::HERO_FELL};
		if (showData["isShowResultView"]) {
			if (auto view = gUIMgr->show<BattleResultView>(args))
				co_await c.call("close", view->tabWaitClose());
		}
		// A battle that is fought again has the revivals of its first time with it.
		bool isRevived = gBattleMgr->getIsLocalBattle() && !isLastRound &&
						 gBattleMgr->getBattleData()["revivals"].toInt() > actParam["rebirthTimes"].toInt();
		battleView->controls->setHudVisible(!isOffered); // nothing shines through the offer
		if (isOffered)
			isRevived = co_await c.call("offer", flow(this, &BattleActionRebirthCheck::tabOffer));
		battleView->controls->setHudVisible(isRevived);
		Tab next = isRevived ? host.tabSendRebirth() : host.tabSendOver();
		co_await c.call("next", next);
	}

	// Gives whether the heroes rise again. The player may think as long as the battle's own time lasts.
	Flow<bool> tabOffer(Context &c)
	{
		enum class Answer { none, confirmed, declined };
		auto answer = std::make_shared<Answer>(Answer::none);
		int battleType = gBattleMgr->getBattleType(), times = actParam["rebirthTimes"].toInt();
		RewardView::Args args{.resultTag = BattleResultEnum::HERO_FELL,
							  .battleType = battleType,
							  .battleData = gBattleMgr->getBattleData(),
							  .isRebirth = true,
							  .leftRebirthCount = battleRead::battleConfig_get_reviveCount(battleType) - times,
							  .leftRounds = battleView->limits->getRoundsLeft(),
							  .cost = Cost::from(battleRead::battleConfig_get_reviveCost(battleType, times)),
							  .rebirthConfirmHandler = [answer] { *answer = Answer::confirmed; },
							  .rebirthCancelHandler = [answer] { *answer = Answer::declined; }};
		auto view = gUIMgr->showBox<RewardView>(args);
		while (view && !view->isClosed() && *answer == Answer::none)
			co_await g_t::delay(0);
		bool isTheEnd = battleType != BattleTypeEnum::ACTIVITY_CHALLENGE_CHAPTER; // else another result follows
		if (*answer != Answer::confirmed) {
			if (!isTheEnd && view)
				view->closePanel();
			co_return false;
		}
		if (gBattleMgr->getIsBattleTimeOut()) {
			gBattleMgr->bdb_markIsRebirthCanceled();
			view->closePanel();
			ZadaDShowMsgTip(i18nt(333064));
			co_return false;
		}
		auto reply = std::make_shared<Value>();
		c.call("request", flow([this, reply](Context &asking) -> Flow<> {
				   *reply = co_await asking.call("server", flow(this, &BattleActionRebirthCheck::tabReqServer_Rebirth));
			   }));
		while (!*reply && *answer == Answer::confirmed) // he may still decline
			co_await g_t::delay(0);
		c.stop("request");
		bool isGranted = (*reply)["success"].toBool();
		if (!isGranted)
			gBattleMgr->bdb_markIsRebirthCanceled();
		if (isGranted || !isTheEnd || *answer == Answer::confirmed) // who has declined meanwhile is on his way
			view->closePanel();
		co_return isGranted;
	}

	// Asked again as soon as the player is back in the game, if the link was broken before it went out. The server pays for each
	// revival once. The battle's time stands still meanwhile: he has paid for what was left of it.
	Flow<Value> tabReqServer_Rebirth(Context &c)
	{
		battleView->isTimeStopped = true;
		AtEnd runsOn{[view = battleView] { view->isTimeStopped = false; }};
		constexpr int lost = -999;
		c.registerMsg("MESSAGE_BATTLE_CTRL_ON_ENTER_GAME", [](const Value &) { ctrl<BattleBaseCtrl>().req_battleRebirth(); });
		auto reply = c.call("reply", g_t::waitMessageWithFilter("MESSAGE_BATTLE_REBIRTH_RET",
																[](const Value &message) { return message["code"] != lost; }));
		ctrl<BattleBaseCtrl>().req_battleRebirth();
		co_return co_await reply;
	}
};

const BattleActionClass<BattleActionRebirthCheck> battleActionRebirthCheckEntry{"BattleActionRebirthCheck"};

} // namespace

} // namespace game
