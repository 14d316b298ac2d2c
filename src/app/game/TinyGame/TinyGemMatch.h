#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/game/gameFlow/gamePlay.h"
#include "app/game/gameFlow/gamePlay/battle/gemClient.h"
#include "battle/NRand.h"
#include "battle/gem/GemBoard.h"

namespace game {

class TinyGemMatchView;

// The game in which score gems are collected on the battle's gem board, without heroes or enemies.
//
//	gGamePlay->startTinyGame_TinyGemMatch(Value::table({{"sectionID", 100}, {"jumpID", JumpDef::JumpID::MINIGAME_DOG}}));
//
// A section (special_battle) says how many are wanted, and within which time or how many moves. Nobody keeps the result: at the
// end the player comes to where the one who started it leads him, else to the castle. It owns the rules' board; the battle's
// gemClient shows each step; TinyGemMatchView counts the gems that arrive.
class TinyGemMatch : public Play {
public:
	STEPS(TinyGemMatch, event, final)
	void BeginPlay(const Value &data) override;
	void StopPlay(const Value &data) override;     // at once; leads away, unless another game is to follow: {isReplaced}
	void EndPlay(bool isWin, bool isFlee = false); // with the closing show, but for who flees
	void setEndJumpData_forGuide(int jumpID, const Value &param);

	int sectionID() const { return sectionID_; }
	int getMaxGameplayTime() const { return maxGameplayTime_; } // seconds; 0: no limit
	int getMaxGameplayRound() const { return maxRound_; }       // 0: no limit
	int getCurrentGameplayRound() const { return currRound_; }
	int64_t getGameplaySeconds() const; // since play has begun
	int getMaxScore() const { return maxScore_; }
	bool isReached() const { return currScore_ >= maxScore_; } // the score gems may still be on their way
	bool getIsGameOver() const { return isGameOver_; }
	const ClientGemBoard &gemBoard() const { return gems_->gemBoard; }

	// For who wants to show how it ended; the game itself doesn't.
	static Tab tabShowResultView(bool isWin); // a banner for a moment
	static Tab tabShowRewardView(bool isWin); // until the player goes on

	static int seedOf(int64_t time); // its last six digits, backwards

private:
	void final();
	Flow<> mainLoop(Context &c);
	void buildBoard();
	void onOperation(int opType, const Value &opParam);
	Flow<> resolve(Context &c, Value step);
	void collectScoreGems();
	void BeginRound();
	Flow<> tabEndPlay(Context &c, bool isFlee);

	int sectionID_ = 0;
	Value jumpID_, jumpParam_;
	std::string music_; // that played before
	int currScore_ = 0, maxScore_ = 1, currRound_ = 0, maxRound_ = 0, maxGameplayTime_ = 0;
	int64_t startTime_ = 0;
	bool isGameOver_ = false, isStopped_ = false, isWin_ = false;
	battle::NRand random_;
	battle::GemBoard board_;
	Ref<gemClient> gems_;
	Value step_; // that is being shown
	ViewRef<TinyGemMatchView> mainView_;
};

} // namespace game
