#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/common/gameMessageManager.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/JumpDef.h"
#include "app/game/battleView/BattleResultView.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/RewardView.h"
#include "app/game/gameFlow/ctrl/ctrlModule/BattleBaseCtrl.h"
#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "engine/files/Json.h"
#include "server/ServerEnum.h"

namespace game {

namespace {

// The end of a battle: the banner, the report to the game server, what it has brought, and the way back.
struct BattleActionGameOver : BattleAction {
	Flow<> tabBattleActionDetail(Context &c) override
	{
		GameBattle &host = *GameBattle::current();
		battleView->closeAllOtherPanel();
		host.setBattleTimeScale(1);
		co_await c.call("finish", g_t::join(host.tabFinishBattleWave(), host.tabFinishBattleActing()));
		bool isWin = getResultTag() == BattleResultEnum::WIN;
		Tab inserted = tabInsertion("GAME_OVER", Value::table({{"isWin", isWin}}));
		co_await c.call("inserted", inserted);
		co_await c.call("report", g_t::join(tabShowBattleResult(), tabReqEndPVEBattle()));
		co_await c.call("settlement", tabPVEShowBattleSettlement());
		auto [jumpID, param] = gBattleMgr->getBattleEndJumpData();
		send("MESSAGE_BATTLE_BA_GAME_OVER",
			 {{"isWin", isWin}, {"battleData", gBattleMgr->getChapterData()}, {"chapterData", gBattleMgr->getChapterData()}});
		ctrl<BattleBaseCtrl>().markBattleEnd();
		gBattleMgr->doBattleEndJump(jumpID, param);
	}

	int getResultTag() const
	{
		if (actParam["winnerSide"] == BattleDef::BattleSide::ATTACKER)
			return BattleResultEnum::WIN;
		if (gBattleMgr->getFailFlee())
			return BattleResultEnum::FLEE;
		return getIsAttackerAllDead() ? BattleResultEnum::HERO_FELL : BattleResultEnum::FAIL;
	}

	bool getIsAttackerAllDead() const
	{
		const Value &dead = actParam["recordData"]["attacker"]["deadList"];
		for (const Value &unit : gBattleMgr->bdb_getGameBattleTeamOfWave(BattleDef::BattleSide::ATTACKER, 1).items()) {
			bool isDead = false;
			for (const Value &heroID : dead.items())
				isDead |= heroID == unit["hero"]["heroID"];
			if (!isDead)
				return false;
		}
		return true;
	}

	// Whoever has given up knows it; of fallen heroes the offer to revive them has told.
	Tab tabShowBattleResult() const
	{
		int resultTag = getResultTag();
		if (resultTag == BattleResultEnum::FLEE || resultTag == BattleResultEnum::HERO_FELL)
			return {};
		return flow([resultTag](Context &c) -> Flow<> {
			auto view = gUIMgr->show<BattleResultView>({.battleType = gBattleMgr->getBattleType(), .resultTag = resultTag});
			if (view)
				co_await c.call("close", view->tabWaitClose());
		});
	}

	static Value json(const Value &free) { return engine::Json::encode(engine::Json::toStored(free)); }

	Value makeReport() const
	{
		const Value &record = actParam["recordData"];
		return Value::table({{"resultTag", getResultTag()},
							 {"totalDamage", record["attacker"]["totalDamage"].toWhole()},
							 {"commandList", json(actParam["commandList"])},
							 {"heroDeadList", record["attacker"]["deadList"]},
							 {"totalRound", record["totalRound"].toInt()},
							 {"version", actParam["version"].toText()},
							 {"randSeed", gBattleMgr->bdb_GetRandSeed()},
							 {"usegmcom", actParam["bUseGmCom"].toBool()},
							 {"duration", std::ceil(gBattleMgr->getGameplayDuration_Mock())},
							 {"battleDuration", std::ceil(gBattleMgr->getGameplayDuration_Real())},
							 {"killData", json(actParam["killData"])},
							 {"bigData", json(actParam["bigData"])},
							 {"backTimes", gBattleMgr->getGotoBackgroundCount()},
							 {"randomTimes", actParam["randomTimes"].toWhole()},
							 {"defLeftHp", json(actParam["defLeftHp"])},
							 {"spGemData", json(actParam["spGemData"])}});
	}

	Tab tabReqEndPVEBattle() const
	{
		if (gBattleMgr->getIsLocalBattle())
			return {};
		return flow([report = makeReport()](Context &c) -> Flow<> {
			auto answered = c.call("answer", g_t::waitMessage("MESSAGE_PVE_END_RET"));
			ctrl<BattleBaseCtrl>().req_battleEnd(gBattleMgr->getSectionID(), report);
			co_await answered;
		});
	}

	Tab tabPVEShowBattleSettlement() const
	{
		int resultTag = getResultTag();
		if (resultTag == BattleResultEnum::FLEE || resultTag == BattleResultEnum::HERO_FELL)
			return {};
		RewardView::Args args{.isWin = resultTag == BattleResultEnum::WIN,
							  .resultTag = resultTag,
							  .battleType = gBattleMgr->getBattleType(),
							  .battleData = gBattleMgr->getChapterData(),
							  .recordData = actParam["recordData"]};
		return flow([args](Context &c) -> Flow<> {
			auto view = gUIMgr->showBox<RewardView>(args);
			if (!view)
				co_return;
			co_await c.call("jump", view->tabWaitSelectJump());
			view->closePanel();
		});
	}
};

const BattleActionClass<BattleActionGameOver> entry{"BattleActionGameOver"};

} // namespace

} // namespace game
