/*
 * Opens the settlement box after a ladder battle and fills it from the server's answer. A
 * registered flow sets where the battle's end leads, shows the box when there is a usable answer,
 * and waits until it is closed. onInit stores the arguments in data_ before anything else, because
 * the result and the retry offer read them from there. The opponent and the present trophies come
 * from competitionCtrl instead, so its cached match has to last until the box is left. The reward
 * animation and the retry run as named flows in gUIContext, outside the view.
 */
#include "app/game/competition/CompetitionSettlementView.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/competitionRead.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/UIUtil.h"
#include "app/constdef/GlobalVal.h"
#include "app/constdef/JumpDef.h"
#include "app/game/battleView/result/BattleSettlement.h"
#include "app/game/battleView/result/RewardViewAni.h"
#include "app/game/commonView/alliance/allianceWidgets.h"
#include "app/game/commonView/effects/resultGround.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/competition/CompetitionMatchInfoView.h"
#include "app/game/competition/rankRewards.h"
#include "app/game/gameFlow/UIContext.h"
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/AllianceCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/widget/ScrollView.h"
#include "server/BattleEnum.h"

namespace game {

const Screen<CompetitionSettlementView> competitionSettlementViewScreen{"CompetitionSettlementView"};

namespace {

// After the battle: the report, then this screen; then back to where opponents are found.
const BattleSettlement settlement{BattleTypeEnum::COMPETITION,
								  [](const Value &outcome) {
									  // The outcome is copied into the lambda, because the flow
									  // may run after the reference that was passed in has ended.
									  return flow([outcome](vandoContext &c) -> Flow<> {
										  Value answer = outcome["answer"];
										  // Set ahead of the early return, so that a missing or
										  // late answer leads back to the competition as well.
										  gBattleMgr->setBattleEndJumpData(JumpDef::JumpID::COMPETITION);
										  if (!answer || answer["isTooLate"].toBool())
											  co_return; // he is told of it in his war reports
										  if (auto view = gUIMgr->showBox<CompetitionSettlementView>(
												  {.isWin = answer["isWin"].toBool(), .settlementData = answer}))
											  co_await c.call("view", view->closed());
									  });
								  },
								  reportFight("competitionFightEnd")};

} // namespace

// Fills one row for either side. isSelf changes only where the head comes from; level, name,
// alliance and rank are read from the record, so the player needs a record of the same shape,
// which showLords builds.
void showSettlementLord(Node &row, const Value &lord, bool isSelf)
{
	Ref<Node> head = View::childOf<Node>(row, "nodePlayerHead");
	isSelf ? UIUtil::updateMyHeadNode(*head) : UIUtil::updateHeadNode(*head, lord);
	setLocalString(View::childOf<Label>(row, "labLevel"), i18nt(332003, {{"lv", lord["playerLev"].toInt()}}));
	showName(row, "labHeroName", "btnHeroName", lord["nickname"].toText());
	int flagID = lord["flagID"].toInt();
	View::childOf<Node>(row, "nodeBadge")->setVisible(flagID > 0);
	if (flagID > 0)
		alliance::showBadge(row, flagID, lord["patternID"].toInt());
	showName(row, "labAlliance", "btnAllianceName", allianceText(lord["allianceName"].toText()));
	// The record carries no rank. It is derived: trophies give the stage, and the stage gives the
	// icon.
	View::childOf<Sprite>(row, "iconStage")
		->setSpriteFrame(competitionRead::rank_getRankIcon(competitionRead::rank_getCurrentStage(lord["trophyNum"].toWhole())),
						 false);
}

CompetitionSettlementView::CompetitionSettlementView(Node &layout) : basePanel(layout)
{
	setCantNavigateBack();
	child<Button>("btnConfirm")->setClickCallback([this] {
		// Confirming drops the cached match. The retry button must not do so, since its flow still
		// reads getCurrOpponent().
		ctrl<competitionCtrl>().clearMatchInfoCache();
		closePanel();
	});
	child<Button>("btnRetry")->setClickCallback([this] { retry(); });
}

void CompetitionSettlementView::onInit(const Args &args)
{
	data_ = args;
	gGlobalVal->bgm["CompetitionSettlementView"] = args.isWin ? "" : "BGM0009"; // the triumph is for who has won
	const Value &end = data_.settlementData["competitionPKEnd"];
	showLords();
	createRewards(end["sportsReward"]);
	showResult(end["trophyChange"].toInt());
	showRetry();
}

// Another rank is told over the settlement.
void CompetitionSettlementView::onShow(bool first)
{
	// The controller's number is taken as the one after the fight, and the change is subtracted to
	// get the one before. With 1020 trophies and a change of 30 the earlier number is 990; if a
	// rank began at 1000, the two stages would differ and the rank box would open.
	int64_t trophies = ctrl<competitionCtrl>().getTrophyNum();
	int change = data_.settlementData["competitionPKEnd"]["trophyChange"].toInt();
	int before = competitionRead::rank_getCurrentStage(trophies - change), now = competitionRead::rank_getCurrentStage(trophies);
	// Without the test of first, the same change of rank would be told again when the view is
	// shown another time.
	if (first && before != now)
		gUIMgr->showBox<CompetitionLevelChangeView>({.isWin = data_.isWin, .oldStage = before, .newStage = now});
}

void CompetitionSettlementView::onDestroy(bool, bool)
{
	// The animation works on this view's scroll view and mask but runs in gUIContext, so it has to
	// be stopped by name before they go.
	gUIContext->stop("settlementRewards");
}

void CompetitionSettlementView::showLords()
{
	auto &player = ctrl<PlayerBaseCtr>();
	auto &data = ctrl<competitionCtrl>();
	auto &alliance = ctrl<AllianceCtrl>();
	Value own = Value::table(
		{{"playerLev", player.getLevel()}, {"nickname", player.getPlayerName()}, {"trophyNum", data.getTrophyNum()}});
	// Outside an alliance the three keys are left out, and showSettlementLord then hides the
	// badge.
	if (alliance.isJoinAlliance()) {
		own.set("allianceName", alliance.getAllianceName());
		own.set("flagID", alliance.getAllianceInfo().flagID);
		own.set("patternID", alliance.getAllianceInfo().patternID);
	}
	showSettlementLord(*child("nodePlayer"), own, true);
	// With no opponent in the cache his row stays as the layout has it.
	if (const Value &opponent = data.getCurrOpponent().info)
		showSettlementLord(*child("nodeOpponent"), opponent, false);
}

void CompetitionSettlementView::showResult(int trophyChange)
{
	auto label = child<Label>("txtCupNum");
	// The sign follows the result and the digits follow the amount: 12 after a victory reads
	// "+12", -12 after a defeat reads "-12", and 0 has no sign.
	label->setString((!trophyChange ? "" : data_.isWin ? "+" : "-") + std::to_string(std::abs(trophyChange)));
	label->setFontModelName(data_.isWin ? "91_ZENGYI" : "125_JINGSHI");
	showResultWord(child<Label>("iconResult"), data_.isWin ? Outcome::victory : Outcome::defeat);
	showResultGround(*this, data_.isWin);
}

void CompetitionSettlementView::createRewards(const Value &rewards)
{
	child("labelNoneReward")->setVisible(rewards.empty());
	child("btnMask")->setVisible(!rewards.empty());
	// With no spoils the label alone is shown, and no flow is started that would wait on an empty
	// list.
	if (rewards.empty())
		return;
	RewardViewAni::RewardList list{
		.scrollView = child<ScrollView>("scrollView"), .mask = child("btnMask"), .cue = "sound_common_settlement", .pace = 0.2};
	auto things = resItemFactory::sorted(resItemFactory::thingsOf(rewards));
	// The sorted things are put in from last to first. The list is built before the flow below
	// begins to reveal its items.
	RewardViewAni::createList(*list.scrollView, {things.rbegin(), things.rend()});
	gUIContext->call("settlementRewards", RewardViewAni::tabShowRewardItems(list));
}

// --- once more

void CompetitionSettlementView::showRetry()
{
	const Value &end = data_.settlementData["competitionPKEnd"];
	// Revenge and ordinary fights keep separate ids, counters and limits. The flag picks one set
	// for all three, and retry() later hands the same flag and id on.
	isRevenge_ = end["warRePort"]["isRevenge"].toBool();
	reportID_ = isRevenge_ ? end["vengeID"].toWhole() : end["warRePort"]["id"].toWhole();
	int left = end[isRevenge_ ? "vengeNum" : "remainNum"].toInt();
	int most = competitionRead::variable(isRevenge_ ? "revengeCount" : "battleCount").toInt(2);
	// A retry needs a defeat, a try left and a report to repeat. A lost fight with remainNum 1 and
	// a battleCount of 2 offers "1/2"; with remainNum 0, or an id of 0, the offer is hidden.
	bool canRetry = !data_.isWin && left > 0 && reportID_;
	child("nodeRetry")->setVisible(canRetry);
	std::string fights = std::to_string(left) + "/" + std::to_string(most);
	setLocalString(child<Label>("lblRemainCount"), i18nt(490080, {{"num", fights}}));
}

// The way back from the battle opens the ladder, and the opponent comes over it.
void CompetitionSettlementView::retry()
{
	// Flag and id are captured by value, not through this, because the panel is closed right after
	// the call while the flow may still be waiting for the battle to end.
	gUIContext->call(
		"retry", flow([isRevenge = isRevenge_, reportID = reportID_](Context &) -> Flow<> {
			while (gBattleMgr->isBattleRunning())
				co_await g_t::delay(0);
			auto &data = ctrl<competitionCtrl>();
			// The page is opened before the opponent is asked for, so that it is already there
			// when the request brings something.
			gUIMgr->show<CompetitionMatchInfoView>(
				{.opponent = data.getCurrOpponent(), .isRevenge = isRevenge, .isRetryBattle = true, .reportID = reportID});
			data.competitionRemainOpponent(reportID, isRevenge);
		}));
	closePanel();
}

} // namespace game
