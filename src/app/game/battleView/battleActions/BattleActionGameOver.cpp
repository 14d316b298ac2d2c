/*
 * Leads from the last blow to the screen after the battle, as one flow in tabBattleActionDetail.
 * getResultTag picks the way at each stage and is worked out anew by whoever asks. The settlement
 * is chosen only after the report is done, since it uses answer_ and the rewards that the
 * controller holds. A dark layer made from the banner's mask is handed from the battle to the
 * still picture, and removed just before the settlement.
 */
#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/common/gameMessageManager.h"
#include "app/common/read/plotRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/JumpDef.h"
#include "app/game/battleView/BattleControls.h"
#include "app/game/battleView/BattleLogs.h"
#include "app/game/battleView/BattleUtil.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/result/BattleResultView.h"
#include "app/game/battleView/result/BattleSettlement.h"
#include "app/game/battleView/result/RewardView.h"
#include "app/game/battleView/units/BattleHero.h"
#include "app/game/battleView/units/BattleHeroView.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/BattleBaseCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterLocalCtrl.h"
#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "app/game/gameFlow/update/GameUpdate.h"
#include "engine/files/Json.h"
#include "engine/node/Director.h"
#include "engine/window/Window.h"
#include "server/BattleEnum.h"

namespace game {

using JumpDef::JumpID;

namespace {

// The end of a battle: the banner, the report to the game server, what it has brought, and the way back. Of the screens with
// what a battle has brought it knows that of the stages.
struct BattleActionGameOver : BattleAction {
	static constexpr int aboveBattle = 1000;
	// By this name the later steps find the layer again, whether it hangs on the battle or on the
	// still picture.
	static constexpr const char *darkName = "darkBattle";

	Flow<> tabBattleActionDetail(Context &c) override
	{
		// Handed over as a function, so the long text is put together only if tell() calls it.
		BattleLogs::tell([this] { return gBattleMgr->getChapterData().dump() + "\n" + parseRecordData().dump(); });
		GameBattle &host = *GameBattle::current();
		battleView->closeAllOtherPanel();
		battleView->controls->setHudVisible(false);
		host.setBattleTimeScale(1);
		keepScreenOn(false);
		battleView->controls->hideBtnAutoBattle(); // they would shine through what follows
		battleView->controls->hideBtnSpeedUp();
		battleView->controls->hideUseItem();
		co_await c.call("finish", g_t::join(host.tabFinishBattleWave(), host.tabFinishBattleActing()));
		bool isWin = getResultTag() == BattleResultEnum::WIN;
		Tab inserted = tabInsertion("GAME_OVER", Value::table({{"isWin", isWin}}));
		co_await c.call("inserted", inserted);
		Tab shown = flow(this, &BattleActionGameOver::tabShowBattleResultAndPlot_PVE);
		// Banner and report run side by side and both must end: a quick answer doesn't cut the
		// banner short, and a slow one holds back the settlement.
		co_await c.call("report", g_t::join(shown, tabReqEndPVEBattle()));
		// An empty Tab means that there is nothing to show; the still picture is then skipped too.
		if (Tab settlement = tabPVEShowBattleSettlement()) {
			co_await c.call("still", flow(this, &BattleActionGameOver::tabShowStillPicture));
			if (auto still = gUIMgr->getByName("BattleViewReplacementView"))
				if (Ref<Node> dark = still->node.childByName(darkName))
					dark->removeFromParent();
			co_await c.call("settlement", settlement);
		}
		// Read only now, as choosing the settlement may have set it.
		auto [jumpID, param] = gBattleMgr->getBattleEndJumpData();
		send("MESSAGE_BATTLE_BA_GAME_OVER",
			 {{"isWin", isWin}, {"battleData", gBattleMgr->getChapterData()}, {"chapterData", gBattleMgr->getChapterData()}});
		ctrl<BattleBaseCtrl>().markBattleEnd();
		gBattleMgr->doBattleEndJump(jumpID, param);
	}

	int getResultTag() const
	{
		// The first reason that fits wins, so the order matters: whoever flees with all heroes
		// dead gets FLEE, and a time-out with all heroes dead gives HERO_FELL. FAIL is what
		// remains.
		if (actParam["winnerSide"] == BattleDef::BattleSide::ATTACKER)
			return BattleResultEnum::WIN;
		if (gBattleMgr->getFailFlee())
			return BattleResultEnum::FLEE;
		if (gBattleMgr->getFailRoundLimit()) // also when the last hero fell in the last round: no offer to revive him has told
			return BattleResultEnum::ROUND_LIMIT;
		if (getIsAttackerAllDead())
			return BattleResultEnum::HERO_FELL;
		return gBattleMgr->getFailTimeOut() ? BattleResultEnum::TIME_OUT : BattleResultEnum::FAIL;
	}

	bool getIsAttackerAllDead() const
	{
		const Value &dead = actParam["recordData"]["attacker"]["deadList"];
		// Only the team of wave 1 is compared. With heroes 11 and 12 and a dead list of 11 alone,
		// 12 isn't found and the answer is false; an empty team gives true.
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
	Flow<> tabShowBattleResultAndPlot_PVE(Context &c)
	{
		int resultTag = getResultTag();
		if (resultTag == BattleResultEnum::FLEE)
			co_return;
		Value plot = plotRead::gender_getPlotID(gBattleMgr->getBattleEndPlot());
		// The plot is told only after a win in a section that wasn't cleared before.
		bool hasPlot = resultTag == BattleResultEnum::WIN && gGameGuide->checkCanPlayPlot(plot) &&
					   !gBattleMgr->bdb_getIsSectionAlreadyCleared();
		if (hasPlot) // the map tells it, should the game end before
			ctrl<ChapterLocalCtrl>().setEndPlotDue(gBattleMgr->getChapterData());
		Value showData = Value::table({{"isShowResultView", true}}); // who steps in may switch it off
		co_await c.call("before", BattleUtil::tabFlowControlWait(BattleDef::FlowControl::Before_BattleResultView_Show, showData));
		if (resultTag != BattleResultEnum::HERO_FELL && showData["isShowResultView"]) {
			BattleResultView::Args args{.battleType = gBattleMgr->getBattleType(), .resultTag = resultTag};
			if (auto view = gUIMgr->show<BattleResultView>(args)) {
				// Taken before the wait, as the view may be gone when it has closed; the
				// references keep the nodes alive until then.
				Ref<Node> dark = view->child("mask")->clone(), film = view->child("nodeResultAni"), word = view->child("banner");
				co_await c.call("close", view->tabWaitClose());
				dark->setOpacity(BattleResultView::darkness); // the battle stays so until something else stands before it
				// Without a plot the banner stays in sight on the dark layer; with one, only the
				// darkness remains behind the plot.
				if (!hasPlot)
					for (const Ref<Node> &shown : {film, word}) {
						shown->removeFromParent(false);
						dark->addChild(shown);
					}
				battleView->node.addChild(dark, aboveBattle, darkName);
			}
		}
		co_await c.call("after", BattleUtil::tabFlowControlWait(BattleDef::FlowControl::After_BattleResultView_Close));
		if (!hasPlot)
			co_return;
		// Shared with the callback, so that the flag is still there if the callback comes after
		// this flow has been stopped.
		auto isTold = std::make_shared<bool>(false);
		gGameGuide->startPlot(c, plot, [isTold](const Value &) { *isTold = true; });
		while (!*isTold)
			co_await g_t::delay(0);
		// Cleared only when the plot has been told to its end; if the flow is cut off earlier, the
		// mark remains.
		ctrl<ChapterLocalCtrl>().setEndPlotDue({});
	}

	// Who did what, with the teams as they have begun: lists of {heroID, level, star, faction, quality}.
	Value parseRecordData() const
	{
		// A clone, because the sides are replaced below and the node's own record is still read by
		// others, such as makeReport.
		Value record = actParam["recordData"] ? actParam["recordData"].clone() : Value::table();
		for (const char *side : {BattleDef::BattleSide::ATTACKER, BattleDef::BattleSide::DEFENDER}) {
			Value teams = Value::list(), own = record[side] ? record[side] : Value::table();
			// The nesting is kept: teams of 3 and 2 units give a list of two lists, with 3 and 2
			// entries.
			for (const Value &team : gBattleMgr->bdb_getGameCfg()[side]["teamConfig"].items()) {
				Value units = Value::list();
				for (const Value &unit : team.items()) {
					Value info = Value::table();
					for (const char *key : {"heroID", "level", "star", "faction", "quality"})
						info.set(key, unit["hero"][key]);
					units.push(info);
				}
				teams.push(units);
			}
			own.set("teamInfoGroup", teams);
			record.set(side, own);
		}
		return record;
	}

	// Packs a table of no fixed shape into one JSON text, so that it fits a single field of the
	// report.
	static Value json(const Value &free) { return Json::encode(Json::toStored(free)); }

	// How the player's heroes have ended, by their ids.
	Value getAttackerHeroAttr() const
	{
		Value heroes = Value::table();
		// Read from the units at the moment of the call, so the battle view must still be there
		// whenever a report is made.
		for (auto &hero : battleView->heroView->getUnitsList())
			heroes.set(std::to_string(hero->heroID), Value::table({{"attack", hero->getAttr_attack()},
																   {"defense", hero->getAttr_defense()},
																   {"healthMax", hero->getAttr_healthMax()},
																   {"healthCurrent", hero->getAttr_healthCurrent()},
																   {"manaCurrent", hero->getAttr_manaCurrent()}}));
		return heroes;
	}

	Value makeReport() const
	{
		const Value &record = actParam["recordData"];
		// Put together anew for the report and again for a feature's settlement. Durations are
		// rounded up: 12.2 becomes 13.
		return Value::table({{"resultTag", getResultTag()},
							 {"totalDamage", record["attacker"]["totalDamage"].toWhole()},
							 {"commandList", json(actParam["commandList"])},
							 {"heroDeadList", record["attacker"]["deadList"]},
							 {"totalRound", record["totalRound"].toInt()},
							 {"version", actParam["version"].toText()},
							 {"randSeed", gBattleMgr->bdb_GetRandSeed()},
							 {"speed", gBattleMgr->getSpeedStatus()},
							 {"automatic", gBattleMgr->getAutomaticStatus()},
							 {"usegmcom", actParam["bUseGmCom"].toBool()},
							 {"duration", std::ceil(gBattleMgr->getGameplayDuration_Mock())},
							 {"battleDuration", std::ceil(gBattleMgr->getGameplayDuration_Real())},
							 {"killData", json(actParam["killData"])},
							 {"bigData", json(actParam["bigData"])},
							 {"backTimes", gBattleMgr->getGotoBackgroundCount()},
							 {"randomTimes", actParam["randomTimes"].toWhole()},
							 {"cfgVersion", gGameUpdate->getVersion()},
							 {"heroAttr", json(getAttackerHeroAttr())},
							 {"defLeftHp", json(actParam["defLeftHp"])},
							 {"spGemData", json(actParam["spGemData"])}});
	}

	Tab tabReqEndPVEBattle()
	{
		// A feature's own report goes first, even in a local battle. Otherwise a local battle
		// reports nothing, and the rest use the common request.
		if (auto own = BattleSettlement::reports().find(gBattleMgr->getBattleType()); own != BattleSettlement::reports().end())
			return flow([this, report = own->second(makeReport())](Context &c) -> Flow<> {
				// Kept for the settlement; on the other ways answer_ stays unset.
				answer_ = co_await c.call("answer", report);
			});
		if (gBattleMgr->getIsLocalBattle())
			return {};
		return flow([report = makeReport()](Context &c) -> Flow<> {
			// The wait begins before the request is sent, so that an answer that comes at once
			// isn't missed.
			auto answered = c.call("answer", g_t::waitMessage("MESSAGE_PVE_END_RET"));
			ctrl<BattleBaseCtrl>().req_battleEnd(gBattleMgr->getSectionID(), report);
			co_await answered;
		});
	}

	// Behind what the battle has brought nothing moves any more. The picture is a bright one; what was dark before lies over it.
	Flow<> tabShowStillPicture(Context &)
	{
		Ref<Node> dark = battleView->node.childByName(darkName);
		// Hidden first, or the darkness would be in the picture and then lie over it a second
		// time.
		if (dark)
			dark->setVisible(false);
		auto still = gUIMgr->show("BattleViewReplacementView");
		if (still && dark) {
			dark->removeFromParent(false);
			still->node.addChild(dark, aboveBattle, darkName);
			director().later([dark] { dark->setVisible(true); }); // the picture has been taken by then
		}
		// The battle must stay visible until its picture has been taken, so it is hidden only
		// after these frames.
		co_await g_t::skipFrames(2);
		// The dark layer is itself a child of the view. With it, 1 child means no picture and 2
		// mean that there is one; without it, 1 is enough.
		bool isTaken = still && still->node.getChildren().size() > (dark ? 1 : 0); // else the battle itself stays in sight
		battleView->node.setVisible(!isTaken);
	}

	Tab tabPVEShowBattleSettlement() const
	{
		int resultTag = getResultTag(), battleType = gBattleMgr->getBattleType();
		const Value &battleData = gBattleMgr->getChapterData();
		if (battleType == BattleTypeEnum::ACTIVITY_CHALLENGE_CHAPTER) {
			// Whoever flees is led back to the section he came from. A flight, or an accepted
			// offer to revive, ends without a settlement; other results go on below.
			if (resultTag == BattleResultEnum::FLEE)
				gBattleMgr->setBattleEndJumpData(
					JumpID::ACTIVITY_CHALLENGE,
					Value::table({{"chapterID", battleData["chapterID"]}, {"sectionID", battleData["sectionID"]}}));
			bool isOfferTaken = resultTag == BattleResultEnum::HERO_FELL && !gBattleMgr->bdb_getIsRebirthCanceled();
			if (resultTag == BattleResultEnum::FLEE || isOfferTaken)
				return {};
		}
		// A feature's own settlement goes before the rules for stages below and gets all that is
		// known in one table; info stays empty for a local battle.
		if (auto own = BattleSettlement::all().find(battleType); own != BattleSettlement::all().end())
			return own->second(
				Value::table({{"isWin", resultTag == BattleResultEnum::WIN},
							  {"resultTag", resultTag},
							  {"battleType", battleType},
							  {"battleData", battleData},
							  {"report", makeReport()},
							  {"answer", answer_},
							  {"info", gBattleMgr->getIsLocalBattle() ? Value() : ctrl<BattleBaseCtrl>().battleInfo},
							  {"recordData", parseRecordData()}}));
		// What follows is for stages alone: without a chapter, or against another player, there is
		// no such screen.
		if (!battleData["chapterID"].toInt() || gBattleMgr->getIsPVP())
			return {};
		bool isWayKnown = gBattleMgr->getBattleEndJumpData().first > 0; // chosen when he was offered to revive them
		// Leaves the jump data as it stands, so that a way already chosen isn't overwritten below.
		if (resultTag == BattleResultEnum::HERO_FELL && (isWayKnown || gBattleMgr->getIsLocalBattle()))
			return {};
		bool isLostNovice = battleType == BattleTypeEnum::NOVICE && resultTag != BattleResultEnum::WIN;
		// These go straight back to the map without a reward screen. A loss by time-out or round
		// limit goes on to RewardView instead, unless it is a NOVICE battle.
		if (resultTag == BattleResultEnum::FLEE || resultTag == BattleResultEnum::HERO_FELL || isLostNovice) {
			gBattleMgr->setBattleEndJumpData(
				RewardView::mapOf(battleType),
				Value::table({{"ani", false}, {"chapterID", battleData["chapterID"]}, {"isVitory", false}}));
			return {};
		}
		RewardView::Args args{.isWin = resultTag == BattleResultEnum::WIN,
							  .resultTag = resultTag,
							  .battleType = battleType,
							  .battleData = battleData,
							  .rewards = ctrl<BattleBaseCtrl>().getAllReward()};
		// For these types the reward for the first pass is shown apart, and the result's reward
		// replaces the whole sum set above.
		if (battleType == BattleTypeEnum::ACTIVITY_CHAPTER || battleType == BattleTypeEnum::ADVENTURE_CHAPTER ||
			battleType == BattleTypeEnum::NOVICE) {
			args.firstPassReward = ctrl<BattleBaseCtrl>().getFirstReward();
			args.rewards = ctrl<BattleBaseCtrl>().getResultReward();
		}
		// Holds its own copy of args, as the flow runs after this method has returned. If the box
		// can't be shown, it ends at once and the jump follows.
		return flow([args](Context &c) -> Flow<> {
			if (auto view = gUIMgr->showBox<RewardView>(args))
				co_await c.call("jump", view->tabWaitSelectJump());
		});
	}

	Value answer_; // to a feature's own report
};

const BattleActionClass<BattleActionGameOver> battleActionGameOverEntry{"BattleActionGameOver"};

} // namespace

} // namespace game
