/*
 * Runs one play of the line game from BeginPlay to final: it reads the section's limits, shows the
 * view and judges each attempt. The view drives it by advancing the clock, reporting the line and
 * telling the outcome, while clock, limits and attempt state live here. Ending the first line
 * starts the survival time; an outcome starts the settlement, which shows the result while the
 * report goes out. From there a retry resets the attempt and keeps the play, and any other choice
 * goes through StopPlay, which may jump elsewhere.
 */
#include "app/game/TinyGame/TinySaveDog.h"

#include "app/common/read/miniGameDogRead.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/TinyGame/MiniGameDogResultView.h"
#include "app/game/TinyGame/TinySaveDogMapUtils.h"
#include "app/game/TinyGame/TinySaveDogView.h"
#include "app/game/TinyGame/endJump.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/MiniGameDogCtrl.h"
#include "app/game/gameFlow/sdk/soundAux.h"

namespace game {

const Playable<TinySaveDog> tinySaveDogEntry{"TinySaveDog"};

namespace {

constexpr int linesAnAttempt = 1;
// endless is what the remaining-time getters return where no limit applies, so callers can compare
// it like any other number.
constexpr double endless = 999, untilResult = 1.5, longestAnswer = 8;
const std::vector<std::string> sheets{"new_sfx"};

} // namespace

// --- from the start to the first line

void TinySaveDog::BeginPlay(const Value &data)
{
	// A copy of its own, because a choice on the result screen later writes jumpID and jumpParam
	// into it.
	gamePlayData_ = data ? data.clone() : Value::table();
	soundAux->loadAcbList(sheets);
	call("MainLoop", flow(this, &TinySaveDog::mainLoop));
}

void TinySaveDog::readSection()
{
	Value section = miniGameDogRead::getSectionCfg(sectionID());
	Value factors = miniGameDogRead::getChapterCfg(section["chapterID"].toInt())["scoreFactorTable"];
	limitDrawLineLength_ = section["lengthMax"].toReal();
	limitDrawLineTime_ = section["timeMax"].toReal();
	passScore_ = section["passScore"].toReal();
	// List places count from 1. Without a winCondition entry 10 seconds must be survived, and a
	// missing score factor counts as 1.
	insistOnInjuryFreeTime_ = section["winCondition"].at(1).toReal(10);
	scoreForTime_ = factors.at(1).toReal(1);
	scoreForLength_ = factors.at(2).toReal(1);
}

Flow<> TinySaveDog::mainLoop(Context &c)
{
	readSection();
	int mapID = miniGameDogRead::getSectionCfg(sectionID())["mapID"].toInt();
	TinySaveDogView::Args args{.mainContext = Ref(this), .sectionID = sectionID(), .mapID = mapID};
	// The loaded tables are kept for later games, so the view gets copies that it may change.
	args.mapData = TinySaveDogMapUtils::safeRequireMapData(mapID).clone();
	args.physicsConfigs = TinySaveDogMapUtils::safeRequirePhysicsConfigs().clone();
	mainView_ = gUIMgr->showBox<TinySaveDogView>(args);
	endWith(mainView_);
	resetGameplay();
	send("MESSAGE_TINYGAME_GAME_START_P0");
	co_await c.call("enter", mainView_->tabEnterShow());
	mainView_->beginPlay();
	send("MESSAGE_TINYGAME_GAME_START");
}

void TinySaveDog::resetGameplay()
{
	attempt_ = {};
	clock_ = 0;
	startDrawLineTimestamp_.reset();
	startSurvivalTimestamp_.reset();
	// Not part of attempt_, so the count outlives the reset and runs until sendServerResult takes
	// it.
	gameplayTimes_++;
	if (mainView_)
		mainView_->resetGameplay();
}

// --- the line

bool TinySaveDog::checkBeginDrawLine() const
{
	// lineCount rises only in endDrawLine, so a line that is still being drawn doesn't count yet.
	return attempt_.lineCount < linesAnAttempt && !getIsGameOver();
}

bool TinySaveDog::checkContinueDrawLine() const
{
	return safeGetDrawLineRemainTime() > 0 && (limitDrawLineLength_ <= 0 || attempt_.lineLength < limitDrawLineLength_);
}

void TinySaveDog::updateDrawLineTime()
{
	// Begun at clock 2 and now at 5.5, the line has taken 3.5 seconds; of a limit of 10 that
	// leaves 6.5. The time stays after the line ends, since getScore needs it.
	if (limitDrawLineTime_ > 0 && startDrawLineTimestamp_)
		attempt_.lineTime = std::max(attempt_.lineTime, clock_ - *startDrawLineTimestamp_);
}

double TinySaveDog::safeGetDrawLineRemainTime() const
{
	return limitDrawLineTime_ > 0 ? std::max(0.0, limitDrawLineTime_ - attempt_.lineTime) : endless;
}

void TinySaveDog::endDrawLine()
{
	attempt_.lineCount++;
	startDrawLineTimestamp_.reset();
	// Survival is timed from the end of the first line; a later call must not start it again.
	if (startSurvivalTimestamp_)
		return;
	startSurvivalTimestamp_ = clock_;
	mainView_->startGameplay();
}

double TinySaveDog::safeGetSurvivalRemainTime() const
{
	// Before the line ends nothing runs down, so the answer is endless rather than the full time.
	if (insistOnInjuryFreeTime_ <= 0 || !startSurvivalTimestamp_)
		return endless;
	return std::max(0.0, insistOnInjuryFreeTime_ - (clock_ - *startSurvivalTimestamp_));
}

// --- the end of an attempt

int TinySaveDog::getScore() const
{
	// With passScore 60, both factors 1, 6 of 10 seconds and 300 of 500 length left, this gives 60
	// + 6 + 0.6, rounded up to 67. Length counts as a share of its limit, time as plain seconds.
	// An unlimited quantity adds nothing.
	double score = passScore_;
	if (limitDrawLineTime_ > 0)
		score += scoreForTime_ * safeGetDrawLineRemainTime();
	if (limitDrawLineLength_ > 0)
		score += scoreForLength_ * std::max(0.0, getRemainLength()) / limitDrawLineLength_;
	// The tiny subtraction keeps floating-point noise from lifting a whole score such as 66 to 67.
	return int(std::ceil(score - 1e-9));
}

void TinySaveDog::endAttempt(bool isWin)
{
	if (getIsGameOver())
		return;
	attempt_.isOver = true;
	attempt_.isWin = isWin;
	// Fixed now, so the report and the result screen use the same number.
	attempt_.score = isWin ? getScore() : 0;
	stop("tabPlayGameSettlement");
	call("tabPlayGameSettlement", flow(this, &TinySaveDog::playGameSettlement, bool(isWin)));
}

void TinySaveDog::closeResults() const
{
	for (const char *name : {"MiniGameDogWinView", "MiniGameDogLoseView"})
		gUIMgr->closeByName(name, true);
}

void TinySaveDog::forceStopPlayGameSettlement()
{
	// The settlement is stopped first, so that it can't open a result after they are closed. A
	// reward not yet shown is then shown here, and the exchange keeps it from appearing twice.
	stop("tabPlayGameSettlement");
	closeResults();
	gameUtil::showIfAny(std::exchange(attempt_.unseen, {}));
}

Flow<> TinySaveDog::playGameSettlement(Context &c, bool isWin)
{
	// Started without waiting, so the pause and story overlap with the wait for the answer. Both
	// must finish before the result view is looked up, because prepareView opens it.
	auto shown = c.call("sPrepareView", prepareView(c, isWin));
	Value settled = co_await c.call("sSendServer", sendServerResult(c, isWin));
	co_await shown;
	auto result = MiniGameDogResultView::shown(isWin);
	if (!result) {
		StopPlay({});
		co_return;
	}
	Value settlement = settled ? settled.clone() : Value::table();
	if (!settlement.has("sectionID"))
		settlement.set("sectionID", sectionID());
	settlement.set("isWin", isWin);
	settlement.set("gameplayScore", attempt_.score);
	result->initData(settlement);
	// From here the result screen shows the reward, so forceStopPlayGameSettlement must not show
	// it again.
	attempt_.unseen = {};
	Value chosen = co_await c.call("selection", result->tabWaitMakeSelection());
	if (chosen["retry"]) {
		closeResults();
		// Must come before beginPlay: it clears isOver, without which no new line could begin.
		resetGameplay();
		mainView_->beginPlay();
		co_return;
	}
	if (chosen["jumpID"]) {
		gamePlayData_.set("jumpID", chosen["jumpID"]);
		gamePlayData_.set("jumpParam", chosen["jumpParam"]);
	}
	closeResults();
	StopPlay({});
}

Flow<> TinySaveDog::prepareView(Context &c, bool isWin)
{
	send("MESSAGE_TINYGAME_GAME_OVER_START", {{"isWin", isWin}});
	co_await g_t::delay(untilResult);
	// A story delays the result only after a victory and only if genderAfter is not 0.
	if (int64_t story = gamePlayData_["genderAfter"].toWhole(); isWin && story)
		co_await c.call("story", gGameGuide->tabGenderPlot(*this, story));
	send("MESSAGE_TINYGAME_GAME_OVER", {{"isWin", isWin}});
	auto result = MiniGameDogResultView::show(isWin);
	if (isWin && result)
		result->addNodeScoreForShow(mainView_->nodeScore->clone(), mainView_->nodeScore->toWorld({}));
	mainView_->stopGameplaySFX();
}

// The answer of a victory fills its screen: refused, lost or late, the player goes on without it.
Flow<Value> TinySaveDog::sendServerResult(Context &c, bool isWin)
{
	// Taken before the ctrl is checked, so the count starts again at 0 even if nothing can be
	// reported.
	int times = std::exchange(gameplayTimes_, 0);
	if (!hasCtrl<MiniGameDogCtrl>())
		co_return Value();
	Value answer;
	if (isWin) {
		Tab passed = g_t::waitMessage("MESSAGE_MINIGAME_DOG_SECTION_PASS"),
			failed = g_t::waitMessage("MESSAGE_MINIGAME_DOG_SECTION_PASS_FIAL"),
			chosen = g_t::waitMessage("MESSAGE_MINIGAME_DOG_CHOSEN"); // who has chosen already doesn't wait
		// The wait is set up before the request, so that an answer arriving during the request
		// isn't missed.
		auto waiting = c.call("answer", g_t::select(passed, failed, chosen, longestAnswer));
		ctrl<MiniGameDogCtrl>().reqSectionPass(sectionID(), attempt_.score, true, times);
		ValueList outputs = co_await static_cast<Call &>(waiting);
		if (outputs.size() > 1)
			answer = outputs[1];
		// Held until the result shows it, in case the settlement is stopped in between.
		attempt_.unseen = answer["reward"];
	} else {
		ctrl<MiniGameDogCtrl>().reqSectionPass(sectionID(), 0, false, times);
	}
	co_return answer;
}

// --- leaving

void TinySaveDog::leave()
{
	// A decided attempt is reported by its settlement; a second report here would count it as
	// lost.
	if (getIsGameOver())
		return;
	if (hasCtrl<MiniGameDogCtrl>())
		ctrl<MiniGameDogCtrl>().reqSectionPass(sectionID(), 0, false, gameplayTimes_);
	gGamePlay->stopTinyGame_TinySaveDog({});
}

void TinySaveDog::StopPlay(const Value &data)
{
	// Only the first call goes on, so the jump can't happen twice.
	if (std::exchange(isGameOver_, true))
		return;
	// Keeps this object alive through stop(), since DoEndJump still reads its members.
	Ref<vandoContext> self(this);
	stop();
	if (!data["isReplaced"])
		DoEndJump();
}

void TinySaveDog::final()
{
	isGameOver_ = true;
	soundAux->unloadAcbList(sheets);
	closeResults();
	// Taken out of the member first, so that whatever closing sets off finds no view here.
	if (auto view = std::exchange(mainView_, {}); view && !view->isClosed())
		gUIMgr->close(ViewRef<basePanel>(view), true);
	send("MESSAGE_TINYGAME_GAME_FINAL", {{"isWin", attempt_.isWin}});
}

void TinySaveDog::DoEndJump() const
{
	// ID and parameter come from the same pair. The player's choice is written to jumpID, so a
	// forced jump still wins.
	bool isForced = bool(gamePlayData_["forceJumpID"]);
	jumpAfterTinyGame(gamePlayData_[isForced ? "forceJumpID" : "jumpID"],
					  gamePlayData_[isForced ? "forceJumpParam" : "jumpParam"]);
}

} // namespace game
