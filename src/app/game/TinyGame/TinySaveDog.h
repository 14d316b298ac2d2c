#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/game/gameFlow/gamePlay.h"

namespace game {

class TinySaveDogView;

// The game in which one line keeps wasps away from somebody: its rules, clock and score, and what follows an attempt.
//
//	gGamePlay->startTinyGame_TinySaveDog(Value::table({{"sectionID", 1}, {"jumpID", JumpDef::JumpID::MINIGAME_DOG}}));
//
// Besides it may be given jumpParam, forceJumpID and forceJumpParam (where the player goes afterwards, whatever he chooses), and
// genderAfter, a story that follows a victory. TinySaveDogView shows the stage, hears the finger and tells how it ended.
class TinySaveDog : public Play {
public:
	STEPS(TinySaveDog, event, final)
	void BeginPlay(const Value &data) override;
	void StopPlay(const Value &data) override; // leads away, unless another game is to follow: {isReplaced}
	void leave();                              // the player gives up

	// --- the line: one an attempt
	bool checkBeginDrawLine() const;
	void beginDrawLine() { startDrawLineTimestamp_ = clock_; }
	bool checkContinueDrawLine() const;
	void updateDrawLineLength(double length) { attempt_.lineLength = length; }
	void updateDrawLineTime();
	double safeGetDrawLineRemainTime() const;                          // seconds; many without a limit
	void endDrawLine();                                                // the wasps come
	double getLimitDrawLineTime() const { return limitDrawLineTime_; } // 0: none
	double getLimitDrawLineLength() const { return limitDrawLineLength_; }
	double getRemainLength() const { return limitDrawLineLength_ - attempt_.lineLength; }

	// --- the clock, which stands while the view does
	void updateGameplayTime(double seconds) { clock_ += seconds; }
	double safeGetSurvivalRemainTime() const;
	bool getIsGamePlayStarted() const { return startSurvivalTimestamp_.has_value(); }

	// --- the end of an attempt: the first one that is told counts
	bool getIsGameOver() const { return isGameOver_ || attempt_.isOver; }
	bool hasStopped() const { return isGameOver_; }
	bool isGameWin() const { return attempt_.isWin; }
	void markLogicGameOver_Fail() { endAttempt(false); }
	void markLogicGameOver_Success() { endAttempt(true); }
	int getScore() const; // that a victory brings as things stand
	void forceStopPlayGameSettlement();
	void resetGameplay();

	int sectionID() const { return gamePlayData_["sectionID"].toInt(); }

private:
	void final();
	Flow<> mainLoop(Context &c);
	void readSection();
	void endAttempt(bool isWin);
	Flow<> playGameSettlement(Context &c, bool isWin);
	Flow<> prepareView(Context &c, bool isWin);
	Flow<Value> sendServerResult(Context &c, bool isWin);
	void closeResults() const;
	void DoEndJump() const;

	Value gamePlayData_ = Value::table();
	ViewRef<TinySaveDogView> mainView_;
	double limitDrawLineLength_ = 0, limitDrawLineTime_ = 0, insistOnInjuryFreeTime_ = 10, passScore_ = 0;
	double scoreForTime_ = 1, scoreForLength_ = 1; // a second left, all of the length left

	struct Attempt {
		double lineLength = 0, lineTime = 0;
		int lineCount = 0;
		bool isOver = false, isWin = false;
		int score = 0;
		Value unseen; // the reward, until the result shows it
	} attempt_;
	double clock_ = 0;
	std::optional<double> startDrawLineTimestamp_, startSurvivalTimestamp_;
	int gameplayTimes_ = 0; // attempts since the last report
	bool isGameOver_ = false;
};

} // namespace game
