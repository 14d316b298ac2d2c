/*
 * Counts down a battle's time and rounds, fills the rows at the top and leaves the battle when
 * either runs out. init() reads the limits and has to come before checkAndStartTimeLimitUpdate(),
 * which starts a tick every 0.2 seconds. A tick draws the time row, gives toasts and may declare
 * the time lost; leaving then waits for the player's turn, while the end of the last round leaves
 * at once. Rows are shown through showRow(), which also sizes the button that explains them.
 */
#include "app/game/battleView/BattleLimits.h"

#include "app/common/helpers/effects.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/battleRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/game/battleView/BattleAuto.h"
#include "app/game/battleView/BattleControls.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/boxes/BattleRuleInfoView.h"
#include "app/game/battleView/gems/GemBoardView.h"
#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "server/BattleEnum.h"

namespace game {

using BattleDef::PvpLimit;

constexpr double tickSeconds = 0.2;
constexpr int strongPrompt = 60, lastSeconds = 10;

BattleLimits::BattleLimits(BattleView &view)
	: view_(view), rules_{{PvpLimit::Time, {"limitTime", 101150083, 490049}},
						  {PvpLimit::Round, {"limitRound", 101150084, 490050}},
						  {PvpLimit::FieldBuff, {"limitField", 101150085, 490051}}}
{
	for (auto &[kind, rule] : rules_)
		view.child(rule.node)->setVisible(false);
	view.child("nodeLastTime")->setVisible(false);
	view.child("btnLimit")->setVisible(false);
	view.child<Button>("btnLimit")->setClickCallback([this] { showRuleInfoView(); });
}

// Of the alliance or a titan: what has been struck counts, however the battle ends.
static bool isAgainstBoss()
{
	int type = gBattleMgr->getBattleType();
	return type == BattleTypeEnum::MYTH_BOSS || type == BattleTypeEnum::ALLIANCE_BOSS;
}

void BattleLimits::init()
{
	if (isAgainstBoss()) {
		rules_.at(PvpLimit::Time).descID = 490191;
		rules_.at(PvpLimit::Round).descID = 490192;
	}
	timeLimit_ = gBattleMgr->getTimeLimit();
	roundLimit_ = gBattleMgr->getRoundLimit();
	showTime_ = battleRead::battleConfig_get_timeLimitShowTime(gBattleMgr->getBattleType());
	isForward_ = battleRead::battleConfig_get_countdownShowType(gBattleMgr->getBattleType()) ==
				 BattleDef::EBattleCountdownShowType::Forward;
	// Fills the queue in rising order, because updateTimeLimit() takes from the back, the largest
	// first. With a limit of 300 and showTime_ 120, 60 goes in, 180 is left out and 120 comes
	// last: {60, 120}. With showTime_ 0 there are no toasts.
	for (int threshold : {60, 180})
		if (threshold < showTime_ && threshold < timeLimit_)
			timeLimitTipsQueue_.push_back(threshold);
	if (showTime_ > 0 && showTime_ < timeLimit_)
		timeLimitTipsQueue_.push_back(showTime_);
}

// --- time

void BattleLimits::checkAndStartTimeLimitUpdate()
{
	if (roundLimit_ > 0)
		updateRound();
	if (timeLimit_ <= 0 || isFailTimeOut_)
		return;
	stopTimeLimitUpdate();
	// tick_ has to be set before the first update: if the time is already up, that update stops
	// the tick again, which it couldn't do without the id.
	tick_ = view_.node.schedule([this](double) { updateTimeLimit(); }, tickSeconds);
	updateTimeLimit();
}

void BattleLimits::stopTimeLimitUpdate()
{
	if (tick_)
		view_.node.unschedule(std::exchange(tick_, 0));
}

void BattleLimits::updateTimeLimit()
{
	double passed = gBattleMgr->getGameplayDuration_Real(), remaining = std::max(0.0, timeLimit_ - passed);
	// With showTime_ 0 or less the row is there from the start, likewise when counting up.
	// Otherwise it stays hidden until showTime_ seconds are left.
	if (isForward_ || showTime_ <= 0 || remaining <= showTime_) {
		// Rounded up, so a countdown with 0.2 seconds left still says 1 and reaches 0 only when
		// the time is up.
		int shown = int(std::ceil(isForward_ ? passed : remaining));
		showRow(PvpLimit::Time, ZadaDConvertSecondToStringNoDayNoHour(shown));
		view_.child("limitTime")
			->find<Label>("txtLimit")
			->setTextColor(remaining <= strongPrompt ? Color{255, 140, 110} : Color{255, 255, 255});
		showLastSeconds(int(std::ceil(remaining)));
	}
	int warned = 0;
	// Several thresholds may have been passed since the last update. All are taken out, and only
	// the smallest is told: with {60, 120} and 50 left, one toast says 60.
	while (!timeLimitTipsQueue_.empty() && remaining <= timeLimitTipsQueue_.back()) {
		warned = timeLimitTipsQueue_.back();
		timeLimitTipsQueue_.pop_back();
	}
	if (warned)
		ZadaDShowMsgTip(i18nt(160098, {{"time", ZadaDGetRemainTimeString(warned)}}));
	if (remaining <= 0)
		doBattleFailTimeOut();
}

// Against bosses they count down in large.
void BattleLimits::showLastSeconds(int seconds)
{
	// The same second comes with several ticks; lastShown_ lets its animation start only once.
	if (seconds > lastSeconds || seconds == lastShown_ || !isAgainstBoss())
		return;
	lastShown_ = seconds;
	view_.child("nodeLastTime")->setVisible(true);
	auto number = view_.child<Label>("labelLastTime"), echo = view_.child<Label>("labelLastTimeUE");
	for (auto &label : {number, echo}) {
		label->setString(std::to_string(seconds));
		label->stopAllActions();
	}
	number->setScale(1.7);
	number->run(sequence({scaleTo(0.15, 1.1), delay(0.15), scaleTo(0.65, 1)}));
	echo->setScale(1.1);
	echo->setOpacity(0);
	echo->run(sequence({delay(0.15), fadeTo(0, 153), scaleTo(0.1, 1.54), together({scaleTo(0.2, 1.7), fadeOut(0.2)})}));
}

void BattleLimits::doBattleFailTimeOut()
{
	stopTimeLimitUpdate();
	view_.controls->enableInputBlockGame();
	view_.autoBattle->cleanStateOnBattleEnd();
	// Has to be set before onWaitInput(), which tests it. If it isn't the player's turn now, the
	// battle goes on until onWaitInput() is called again; checkAndStartTimeLimitUpdate() starts no
	// new tick meanwhile.
	isFailTimeOut_ = true;
	gBattleMgr->markFailTimeOut();
	onWaitInput();
}

// The player's turn: too late.
void BattleLimits::onWaitInput()
{
	if (isFailTimeOut_ && view_.isInWaitInputState)
		reqLeaveBattleOfLimit();
}

// --- rounds

void BattleLimits::updateRound()
{
	showRow(PvpLimit::Round, std::to_string(std::max(0, roundLimit_)));
}

void BattleLimits::onRoundEnd()
{
	// Asks the manager whether there is a limit, since roundLimit_ is counted down here and its 0
	// also means that the last round is over.
	if (gBattleMgr->getRoundLimit() <= 0)
		return;
	roundLimit_--;
	updateRound();
	constexpr int soon = 5, last = 1;
	if (roundLimit_ == soon || roundLimit_ == last)
		ZadaDShowMsgTip(i18nt("rounds_left", {{"num", roundLimit_}}));
	if (roundLimit_ > 0)
		return;
	gBattleMgr->markFailRoundLimit();
	reqLeaveBattleOfLimit();
}

void BattleLimits::reqLeaveBattleOfLimit()
{
	view_.gemBoardView->setBoardMaskVisibleWithFade(true);
	GameBattle::current()->forceLeaveBattle();
}

// --- the rows

void BattleLimits::showRow(int kind, const std::string &text)
{
	Rule &rule = rules_.at(kind);
	Ref<Node> row = view_.child(rule.node);
	row->find<Label>("txtLimit")->setString(text);
	row->find<Sprite>("iconLimit")->setSpriteFrame(resourceRead::getIcon(rule.iconID), false);
	// Text and icon are renewed at each call, what follows happens only the first time; otherwise
	// the icon's animation would start anew with each tick.
	if (std::exchange(rule.isShown, true))
		return;
	row->setVisible(true);
	if (kind == PvpLimit::Time)
		ZadaDShowCountDownIconAni(row->find("iconLimit"));
	// isShown is already set, so this row counts too: two rows of height 40 make the button 80
	// high.
	auto count = std::count_if(rules_.begin(), rules_.end(), [](auto &one) { return one.second.isShown; });
	Ref<Button> button = view_.child<Button>("btnLimit");
	button->setVisible(true);
	button->setContentSize(button->getContentSize().width, double(count) * row->getContentSize().height);
}

void BattleLimits::showFieldBuff(int64_t iconID, int64_t descID, const Value &displayName)
{
	// Set first, because showRow() takes the icon from the rule.
	rules_.at(PvpLimit::FieldBuff).iconID = iconID;
	rules_.at(PvpLimit::FieldBuff).descID = descID;
	showRow(PvpLimit::FieldBuff, i18n(displayName));
}

void BattleLimits::showRuleInfoView() const
{
	BattleRuleInfoView::Args args;
	for (auto &[kind, rule] : rules_)
		if (rule.isShown)
			args.entries.push_back({rule.iconID, rule.descID});
	gUIMgr->showBox<BattleRuleInfoView>(args);
}

} // namespace game
