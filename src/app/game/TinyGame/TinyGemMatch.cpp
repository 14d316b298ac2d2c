/*
 * Runs a game of score gems from its intro to the jump away. mainLoop builds the board, opens the
 * view, lets the gems arrive and begins the first round. From then on moves drive it: onOperation
 * asks the rules' board, resolve shows step after step, and the next round begins. The score is
 * kept twice: here gems count as they burst, while the view counts them as they land and calls
 * EndPlay for the win. EndPlay plays the closing show, StopPlay ends the game and leads on, and
 * final clears up.
 */
#include "app/game/TinyGame/TinyGemMatch.h"

#include "app/common/ConfigManager.h"
#include "app/common/read/specialBattleRead.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/TinyGame/TinyGemMatchResultView.h"
#include "app/game/TinyGame/TinyGemMatchView.h"
#include "app/game/TinyGame/endJump.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "battle/BattleEnums.h"

namespace game {

const Playable<TinyGemMatch> tinyGemMatchEntry{"TinyGemMatch"};

using battle::GemFactionTypeEnum;

static int64_t now()
{
	return ctrl<TimeCtrl>().getServerTime();
}

// 1700000123 backwards is 3210000071, of which 321000 is kept. Leading zeros vanish, so 1700000100
// gives 1000. The last digit comes first, so starts a second apart get seeds that are far apart.
int TinyGemMatch::seedOf(int64_t time)
{
	std::string digits = std::to_string(time);
	std::reverse(digits.begin(), digits.end());
	return std::atoi(digits.substr(0, 6).c_str());
}

// --- from the start to the first move

void TinyGemMatch::BeginPlay(const Value &data)
{
	using namespace specialBattleRead;
	sectionID_ = data["sectionID"].toInt();
	jumpID_ = data["jumpID"];
	jumpParam_ = data["jumpParam"];
	// At least 1: with 0 isReached would hold from the start, and the view divides by it.
	maxScore_ = std::max(1, section_get_specialScore(sectionID_));
	maxGameplayTime_ = std::max(0, section_get_timeLimit(sectionID_));
	maxRound_ = std::max(0, section_get_roundLimit(sectionID_));
	// Noted before the view changes the music, so that final can bring it back.
	music_ = soundAux->getPlayingSelectorInfo().labelName;
	soundAux->loadBattleSheets();
	call("MainLoop", flow(this, &TinyGemMatch::mainLoop));
}

void TinyGemMatch::buildBoard()
{
	int weightID = specialBattleRead::section_get_elimWeight(sectionID_);
	Value weights = gConfig->getServerConfig("elim_weight", weightID, true);
	random_.SetSeed(uint64_t(seedOf(now())));
	battle::GemBoard::Params params;
	params.eliminateWeightCfg = weights ? weights["weightConfig"] : Value();
	params.initWeightCfg = weights ? weights["weightConfigInit"] : Value();
	if (const Value &first = gConfig->getServerConfig("gem_spawn", weights["spawnListID"], true))
		params.gemSpawnList = first[ctrl<PlayerBaseCtr>().getSexIsMale() ? "male" : "female"];
	params.heroNumList = Value::list({1, 1, 1, 1, 1});
	params.gemKindCfgs = gConfig->getServerTable("gem_kind");
	params.nRand = &random_;
	board_.init(params);
}

Flow<> TinyGemMatch::mainLoop(Context &c)
{
	buildBoard();
	gems_ = Ref<gemClient>(call<gemClient>("gemClient").get());
	gems_->sendOperation = [this](int opType, const Value &opParam) { onOperation(opType, opParam); };
	mainView_ = gUIMgr->showBox<TinyGemMatchView>({.game = Ref(this), .gems = gems_});
	endWith(mainView_);
	// The view makes its gemBoardView in onInit, so there is none before showBox; the view stays
	// the owner.
	gems_->gemBoardView = mainView_->gemBoardView.get();
	listen(*this, "MESSAGE_BATTLE_NEW_BOOMFILL", [this](const Value &) { collectScoreGems(); });
	send("MESSAGE_TINYGAME_GAME_START_P0");
	co_await c.call("enter", mainView_->tabEnterShow());
	auto check = board_.needShuffle();
	auto hint = [](const battle::Gem *gem) { return gem ? gem->record() : Value(); };
	co_await c.call("arrival", gems_->tabLoadBoard(board_.packAllGemList(), hint(check.gem), hint(check.gem2)));
	gems_->gemBoardView->setBoardMaskVisible(false);
	// The clock starts after the intro and the arrival, so neither costs time. It has to be set
	// before beginPlay, which shows the time at once.
	startTime_ = now();
	mainView_->beginPlay();
	send("MESSAGE_TINYGAME_GAME_START");
	BeginRound();
}

int64_t TinyGemMatch::getGameplaySeconds() const
{
	return startTime_ ? now() - startTime_ : 0;
}

// --- moves

void TinyGemMatch::BeginRound()
{
	if (isGameOver_)
		return;
	currRound_++;
	mainView_->onGameplay_BeginRound(currRound_);
}

void TinyGemMatch::onOperation(int opType, const Value &opParam)
{
	auto gem = [&](const char *which) { return board_.getGemByRC(opParam[which]["row"].toInt(), opParam[which]["col"].toInt()); };
	bool isSwap = opType == battle::OpType::SWAP_GEM;
	bool isAccepted = isSwap ? board_.exchangeGem(gem("curGem"), gem("targetGem")) : board_.useGem(gem("curGem"));
	call("move", flow(this, &TinyGemMatch::resolve, isAccepted ? board_.eliminate() : board_.refused()));
}

// Shows one step after the other, until the board rests. A refused move is a round, too.
Flow<> TinyGemMatch::resolve(Context &c, Value step)
{
	for (;;) {
		// collectScoreGems runs on a message and reads the bursts from here, so the step is kept
		// before it is shown.
		step_ = step;
		co_await c.call("begin", gems_->tabWaitEliminateAttackExecute(step));
		if (int combo = step["combo"].toInt(); combo && step["boomList"]) {
			gems_->updateCombo(combo);
			gems_->gemBoardView->updateShowCombo(combo);
		}
		gems_->updateHintGemData(step["gem"], step["gem2"]);
		while (gems_->hasSub("eliminate"))
			co_await g_t::delay(0);
		// Leaves without ending the round, so the move limit can't turn this move into a loss; the
		// view declares the win when the last gem lands.
		if (isReached()) { // the last ones are flying: nothing else counts any more
			gems_->gemBoard.isOperation = true;
			co_return;
		}
		// allBoom is asked only if the step has announced more; the move is over when nothing else
		// bursts.
		if (!(step["nextBoom"] || step["nextBoomAfterShuffle"]) || !board_.allBoom())
			break;
		step = board_.eliminate();
	}
	// May end the game when the moves are used up; BeginRound then sees isGameOver_ and does
	// nothing.
	mainView_->onGameplay_EndRound(currRound_);
	BeginRound();
}

// Those that are about to burst fly to the score.
void TinyGemMatch::collectScoreGems()
{
	std::vector<GemPtr> found;
	for (const Value &burst : step_["boomList"].items())
		if (burst["gemFactionType"].toInt() == GemFactionTypeEnum::EXTRA)
			if (GemPtr gem = gems_->gemBoard.getGemByRC(burst["row"].toInt(), burst["col"].toInt())) {
				gem->needBoomEfx = false;
				found.push_back(gem);
			}
	// 28 of 30 and three more gems gives 30, yet all three fly.
	currScore_ = std::min(maxScore_, currScore_ + int(found.size()));
	mainView_->boomScoreGems(found);
}

// --- the end

void TinyGemMatch::EndPlay(bool isWin, bool isFlee)
{
	// The first call decides, so a win and a loss can't both play their show.
	if (std::exchange(isGameOver_, true))
		return;
	isWin_ = isWin;
	gems_->gemBoard.isOperation = true;
	mainView_->setBattleHintEnable(false);
	call("sEndPlay", flow(this, &TinyGemMatch::tabEndPlay, bool(isFlee)));
}

Flow<> TinyGemMatch::tabEndPlay(Context &c, bool isFlee)
{
	send("MESSAGE_TINYGAME_GAME_OVER_START", {{"isWin", isWin_}});
	if (!isFlee)
		co_await c.call("show", mainView_->tabEndPlayShow(isWin_));
	StopPlay({});
}

void TinyGemMatch::StopPlay(const Value &data)
{
	if (std::exchange(isStopped_, true))
		return;
	isGameOver_ = true;
	// stop may drop the last reference to this game, but its members are still read below.
	Ref<vandoContext> self(this);
	stop();
	if (!data["isReplaced"])
		jumpAfterTinyGame(jumpID_, jumpParam_);
	send("MESSAGE_TINYGAME_GAME_OVER", {{"isWin", isWin_}});
}

void TinyGemMatch::setEndJumpData_forGuide(int jumpID, const Value &param)
{
	jumpID_ = jumpID ? Value(jumpID) : Value();
	jumpParam_ = jumpID ? param : Value();
}

Tab TinyGemMatch::tabShowResultView(bool isWin)
{
	return flow([isWin](Context &c) -> Flow<> {
		co_await c.call("view", gUIMgr->showBox<TinyGemMatchResultView>({.isWin = isWin})->closed());
	});
}

Tab TinyGemMatch::tabShowRewardView(bool isWin)
{
	return flow([isWin](Context &c) -> Flow<> {
		co_await c.call("choice", gUIMgr->showBox<TinyGemMatchRewardView>({.isWin = isWin})->tabWaitSelectJump());
	});
}

void TinyGemMatch::final()
{
	// Set here as well for a game that ends without StopPlay, so that late calls of EndPlay do
	// nothing.
	isGameOver_ = isStopped_ = true;
	gems_ = nullptr;
	soundAux->quitBattle();
	if (!music_.empty())
		send("MESSAGE_MAIN_UPDATE_BGM", {{"bgm", music_}}); // the screen below was never hidden, and doesn't ask for its own
	// Emptied before closing, so that whatever the closing sets off finds no view here.
	if (auto view = std::exchange(mainView_, {}); view && !view->isClosed())
		gUIMgr->close(ViewRef<basePanel>(view), true);
}

} // namespace game
