/*
 * Runs the auto battle, the battle speed and the hints, each with a switch of its own. The auto
 * battle and the hints are named loops on the current GameBattle, both driven by
 * MESSAGE_BATTLE_WAIT_INPUT: each such message ends the last move or hint and begins a new one.
 * They share isInWaitInputState of the view and isAutoBattleEnable_, which keeps hints silent
 * while the auto battle plays.
 */
#include "app/game/battleView/BattleAuto.h"

#include "app/common/read/battleRead.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/TapGuard.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/battleView/BattleAssistantUtils.h"
#include "app/game/battleView/BattleCasting.h"
#include "app/game/battleView/BattleControls.h"
#include "app/game/battleView/BattleGuide.h"
#include "app/game/battleView/BattleItems.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/gems/GemBoardView.h"
#include "app/game/battleView/units/BattleHeroView.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/BattleBaseCtrl.h"
#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"
#include "app/game/gameFlow/gamePlay/battle/gemClient.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "app/game/gameFlow/mgr/InputMgr.h"
#include "engine/base/Log.h"
#include "engine/widget/Button.h"

namespace game {

using BattleDef::AutoBattleState, BattleDef::OpType, BattleDef::SpeedUpBattleState;

// These names are also the handles by which a loop is stopped, so start() and stop() must use the
// same one.
constexpr const char *autoLoop = "sAutoBattleLoop", *hintLoop = "sBattleHintLoop", *hintRun = "sBattleHint";
constexpr double autoDelay = 0.5, patience = 4, hintSeconds = 2.5;

// The player has stopped to look at it, or reads which element beats which.
static bool isStopped()
{
	return gUIMgr->getByName("StopBattleView") || gUIMgr->getByName("RestrainView");
}

BattleAuto::BattleAuto(BattleView &view) : view_(view)
{
	view.child<Button>("btnAutoBattle")->setClickCallback([this] {
		if (!gBattleMgr->isAutoBattleUnlocked(true))
			return;
		switchAutoBattleState();
		TapGuard::screenHasChanged();
	});
	view.child<Button>("btnSpeedUpBattle")->setClickCallback([this] { switchSpeedUpBattleState(); });
}

void BattleAuto::init(int battleType)
{
	// Hints come last, after the auto battle has been decided. With it on, the hint loop still
	// runs but finds isHesitating() false and shows nothing.
	bool isAutoAvailable = gBattleMgr->isAutoBattleAvailable(), isSpeedAvailable = gBattleMgr->isSpeedUpBattleAvailable();
	view_.child("btnAutoBattle")->setVisible(isAutoAvailable);
	view_.child("btnSpeedUpBattle")->setVisible(isSpeedAvailable);
	if (isSpeedAvailable)
		speedUpBattleState_ = ctrl<BattleBaseCtrl>().restoreSpeedUpBattleState(battleType);
	// Counts down from X3 to the first state that is unlocked: with X3 locked and the one below it
	// open, it stops after one step.
	if (!gBattleMgr->isAutoBattleSpeedUnlocked(speedUpBattleState_)) // it has been taken back: the fastest that is left
		for (speedUpBattleState_ = SpeedUpBattleState::Enabled_X3; !gBattleMgr->isAutoBattleSpeedUnlocked(speedUpBattleState_);)
			speedUpBattleState_--;
	if (speedUpBattleState_ != SpeedUpBattleState::Disabled)
		setAutoBattleSpeedUpEnable(true);
	if (isAutoAvailable && gBattleMgr->isAutoBattleUnlocked())
		autoBattleState_ = gBattleMgr->getAutoBattleRemember(battleType);
	if (autoBattleState_ != AutoBattleState::Disabled)
		setAutoBattleEnable(true);
	setBattleHintEnable(!view_.guide->hasLessons());
}

void BattleAuto::cleanStateOnBattleEnd()
{
	if (!isAutoBattleEnable_)
		return;
	// Both calls change what runs now and not what is remembered, so the player's choice still
	// holds for his next battle.
	setAutoBattleEnable(false);
	setAutoBattleSpeedUpEnable(false);
}

// A loop of the battle's own context. It keeps the screen's memory, since it may be ended after that has closed.
void BattleAuto::start(const char *name, Flow<> (BattleAuto::*run)(Context &), void (BattleAuto::*ended)())
{
	auto held = ViewRef<BattleView>(&view_);
	GameBattle::current()->call(
		name,
		Tab{{"s1", [=, this](Context &c) { c.call("s2", flow([=, this](Context &inner) { return (this->*run)(inner); })); }},
			{"final", [=, this] {
				 if (held)
					 (this->*ended)();
			 }}});
}

// --- auto battle

void BattleAuto::switchAutoBattleState()
{
	if (!gBattleMgr->isAutoBattleUnlocked())
		return;
	// The new state is remembered for this type of battle before it takes effect, unlike with
	// setAutoBattleEnable, which changes only the running battle.
	autoBattleState_ = autoBattleState_ == AutoBattleState::Disabled ? AutoBattleState::Enabled : AutoBattleState::Disabled;
	gBattleMgr->rememberAutoBattle(gBattleMgr->getBattleType(), autoBattleState_);
	setAutoBattleEnable(autoBattleState_ != AutoBattleState::Disabled);
}

void BattleAuto::setAutoBattleStateDisabled()
{
	// Goes through the switch, so the off state is remembered as well.
	if (autoBattleState_ != AutoBattleState::Disabled)
		switchAutoBattleState();
}

void BattleAuto::setAutoBattleEnable(bool enable)
{
	// Flag and button are set even without a current battle; only the loops need one.
	isAutoBattleEnable_ = enable;
	view_.child<Button>("btnAutoBattle")->loadTextures(enable ? "btn_combat_05.png" : "btn_combat_04.png");
	auto host = GameBattle::current();
	if (!host)
		return;
	// Stopped first in both cases, so that two loops never play at once. When it is switched on, a
	// hint that is showing ends too; after it is switched off, hints return with the next wait for
	// input.
	host->stop(autoLoop);
	if (enable) {
		gBattleMgr->markAutomaticStatus();
		host->stop(hintRun);
		start(autoLoop, &BattleAuto::tabStartAutoBattle, &BattleAuto::hideAutoBlock);
	}
}

void BattleAuto::hideAutoBlock()
{
	view_.controls->disableInputBlockAutoBattle();
}

Flow<> BattleAuto::tabStartAutoBattle(Context &c)
{
	view_.controls->enableInputBlockAutoBattle();
	c.registerMsg("MESSAGE_BATTLE_BA_START_GAME_OVER", [](const Value &) { GameBattle::current()->stop(autoLoop); });
	// Switched on in the middle of a round, it first lets that round end. If the battle is waiting
	// already, the first move comes without this delay.
	if (!view_.isInWaitInputState) {
		co_await g_t::waitMessage("MESSAGE_BATTLE_WAIT_INPUT");
		co_await g_t::delay(autoDelay);
	}
	while (true) {
		// The wait for the next message is set up before the move starts. The move itself may
		// bring that message about, and it would be missed if listening began only afterwards.
		auto next = c.call("wait", g_t::waitMessage("MESSAGE_BATTLE_WAIT_INPUT"));
		c.stop("move");
		c.call("move", flow(this, &BattleAuto::tabAutoBattle));
		co_await next;
		co_await g_t::delay(autoDelay);
	}
}

// What a busy board has refused is tried again.
Flow<> BattleAuto::tabAutoBattle(Context &c)
{
	auto host = GameBattle::current();
	while (view_.isInWaitInputState) {
		// The command is worked out only after all these waits, because tasks and falling gems
		// change the board it is based on, and the player may end the battle while a box is open.
		co_await c.call("tasks", host->tabWaitAllTaskOnBattleRoundDummy());
		while (host->gemClient->gemBoard.isOperation)
			co_await g_t::delay(0);
		while (isStopped()) // he misses nothing
			co_await g_t::delay(0);
		if (gBattleMgr->getIsGameOver()) // he has given up there
			co_return;
		Value opCmd = BattleAssistantUtils::getAutoBattleOPCmd(view_);
		if (opCmd) {
			replayOpCmd(opCmd);
			if (gInputMgr)
				gInputMgr->updateInputTime();
		}
		// If the move was taken, isInWaitInputState is false by now and the loop ends. Otherwise,
		// or when no command was found, it looks again after these 4 seconds.
		co_await g_t::delay(patience);
	}
}

bool BattleAuto::isPaused() const
{
	return isAutoBattleEnable_ && view_.isInWaitInputState && isStopped();
}

void BattleAuto::replayOpCmd(const Value &opCmd)
{
	const Value &opParam = opCmd["opParam"];
	int opType = opCmd["opType"].toInt();
	// A swap needs its second gem and a tap its first; a command without them is dropped.
	if ((opType == OpType::SWAP_GEM && opParam["targetGem"]) || (opType == OpType::USE_GEM && opParam["curGem"]))
		GameBattle::current()->gemClient->notifyUserInput(opParam);
	if (opType != OpType::USE_SKILL || opParam["caster"]["battleSide"] != BattleDef::BattleSide::ATTACKER)
		return;
	// The target is selected before the hero is asked to cast, so that the choice stands when his
	// skill looks for it.
	if (const Value &target = opParam["target"])
		view_.casting->selectEnemy(target["uniqueID"].toInt());
	if (auto hero = view_.heroView->getHeroByUniqueID(opParam["caster"]["uniqueID"].toInt()))
		hero->checkAndUseSkill();
}

// --- speed

void BattleAuto::switchSpeedUpBattleState()
{
	if (!gBattleMgr->isAutoBattleSpeedUnlocked(SpeedUpBattleState::Enabled_X3) &&
		!gBattleMgr->isAutoBattleSpeedUnlocked(SpeedUpBattleState::Enabled_X2, true))
		return;
	int next = speedUpBattleState_;
	// Steps up by one, wraps from X3 to Disabled and passes over what is locked: with X3 locked,
	// the state below it leads to X3, which is refused, and then to Disabled.
	do
		next = next == SpeedUpBattleState::Enabled_X3 ? int(SpeedUpBattleState::Disabled) : next + 1;
	while (!gBattleMgr->isAutoBattleSpeedUnlocked(next));
	speedUpBattleState_ = next;
	setAutoBattleSpeedUpEnable(next != SpeedUpBattleState::Disabled);
	ctrl<BattleBaseCtrl>().storeSpeedUpBattleState(gBattleMgr->getBattleType(), next);
}

void BattleAuto::setAutoBattleSpeedUpEnable(bool enable)
{
	// Doesn't touch speedUpBattleState_. Callers set that first, since it decides between the two
	// fast speeds.
	bool isX3 = speedUpBattleState_ == SpeedUpBattleState::Enabled_X3;
	view_.child<Button>("btnSpeedUpBattle")
		->loadTextures(!enable ? "btn_combat_07.png"
					   : isX3  ? "btn_combat_09.png"
							   : "btn_combat_08.png");
	enable ? gBattleMgr->enableBattleSpeedUp(isX3) : gBattleMgr->disableBattleSpeedUp();
}

// --- hints

bool BattleAuto::isHesitating() const
{
	return view_.isInWaitInputState && !isAutoBattleEnable_;
}

void BattleAuto::setBattleHintEnable(bool enable)
{
	resetBattleHintInterval();
	auto host = GameBattle::current();
	host->stop(hintLoop);
	host->stop(hintRun);
	if (enable)
		start(hintLoop, &BattleAuto::tabStartBttleHint, &BattleAuto::endHint);
}

Flow<> BattleAuto::tabStartBttleHint(Context &c)
{
	auto host = GameBattle::current();
	// The running hint was started on the battle and not inside this loop, so it has to be stopped
	// by its own name. The loop comes last, as this handler belongs to it.
	c.registerMsg("MESSAGE_BATTLE_BA_START_GAME_OVER", [host](const Value &) {
		host->stop(hintRun);
		host->stop(hintLoop);
	});
	if (!isHesitating())
		co_await g_t::waitMessage("MESSAGE_BATTLE_WAIT_INPUT");
	while (true) {
		// Listens before the hint starts, for the same reason as the auto battle does. Stopping
		// the old run calls endHint, which empties hinted_, so the new round looks for a move of
		// its own.
		auto next = c.call("wait", g_t::waitMessage("MESSAGE_BATTLE_WAIT_INPUT"));
		host->stop(hintRun);
		if (isHesitating())
			start(hintRun, &BattleAuto::tabBattleHint, &BattleAuto::endHint);
		co_await next;
	}
}

// Until the player has done something: after a while the hint, then again and again.
Flow<> BattleAuto::tabBattleHint(Context &c)
{
	c.registerMsg("MESSAGE_BATTLE_GEM_INPUT_SUCCESS", [](const Value &) { GameBattle::current()->stop(hintRun); });
	Names others{"MESSAGE_BATTLE_SKILL_INPUT_SUCCESS", "MESSAGE_BATTLE_ITEM_INPUT_SUCCESS"};
	// A skill or an item ends the hint as a gem does, but also sets another interval for the next
	// one. After a gem the interval stays as it was.
	c.registerMsgs(others, [this](const Value &) {
		battleHintInterval_ = BattleDef::kBattleHintInterval_Special;
		GameBattle::current()->stop(hintRun);
	});
	while (true) {
		view_.guide->hideFinger();
		co_await g_t::delay(battleHintInterval_);
		// While an item is being chosen no hint is shown; the same interval is simply waited out
		// again.
		if (view_.items->isChoosing())
			continue;
		if (!isHesitating())
			co_return;
		double shown = hintSeconds;
		if (!showSkillHint()) {
			shown = hinted_.empty() ? 0 : hintSeconds;
			showGemHint();
		}
		battleHintInterval_ = BattleDef::kBattleHintInterval_Normal;
		co_await g_t::delay(shown);
	}
}

bool BattleAuto::showSkillHint()
{
	auto hero = view_.heroView->getCanPlaySkillHero();
	if (!hero || !battleRead::checkIsNeedUseSkillHint(gBattleMgr->getBattleType(), gBattleMgr->getSectionID()))
		return false;
	view_.guide->showFingerAt(*hero);
	return true;
}

void BattleAuto::showGemHint()
{
	// Searched once per run. Later rounds of the same run show the same gems again, until endHint
	// clears the list.
	if (hinted_.empty()) {
		Value opParam = BattleAssistantUtils::getBestMove(view_)["opParam"];
		auto known = GameBattle::current()->gemClient->gemBoard.getGemHintData();
		if (!opParam && known.first)
			reportOnce("hint", "【Warning】BattleAssistantUtils.calculateGemHintData 算法错误 无可消除珠子");
		// Without a best move the pair the board itself knows is taken. A tap has no targetGem, so
		// only one gem is marked then.
		for (const Value &cell :
			 opParam ? std::vector{opParam["curGem"], opParam["targetGem"]} : std::vector{known.first, known.second})
			if (auto gem = cell ? view_.gemBoardView->getGemNodeByRC(cell["row"].toInt(), cell["col"].toInt()) : nullptr)
				hinted_.push_back(gem);
	}
	// The list holds ViewRefs, so each is tested before use: a gem may have left the board since.
	for (auto &gem : hinted_)
		if (gem)
			gem->showHintAction();
}

void BattleAuto::endHint()
{
	for (auto &gem : hinted_)
		if (gem)
			gem->stopHintAction();
	hinted_.clear();
	view_.guide->hideFinger();
}

} // namespace game
