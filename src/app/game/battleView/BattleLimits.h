#pragma once

#include "app/game/battleView/BattleDef.h"
#include "engine/node/View.h"

#include <map>

namespace game {

class BattleView;

// Battles that may last only so long, or so many rounds. The rows at the top tell what is left and what effect lies on the
// field; a tap explains them. Toasts warn as the time runs out, and with the last of it the battle is lost.
//
// Time is real time, however fast the battle plays. Who runs out of it while something still plays loses when it would be his
// turn.
class BattleLimits {
public:
	explicit BattleLimits(BattleView &view);
	void init();

	void checkAndStartTimeLimitUpdate(); // after the show of a wave
	void stopTimeLimitUpdate();
	void onRoundEnd();
	void onWaitInput();
	int getRoundsLeft() const { return roundLimit_; }                             // 0: they aren't limited
	void showFieldBuff(int64_t iconID, int64_t descID, const Value &displayName); // texts' ids

private:
	void updateTimeLimit();
	void updateRound();
	void doBattleFailTimeOut();
	void reqLeaveBattleOfLimit();
	void showRow(int kind, const std::string &text);
	void showLastSeconds(int seconds);
	void showRuleInfoView() const;

	struct Rule {
		const char *node;
		int64_t iconID, descID;
		bool isShown = false;
	};
	BattleView &view_;
	std::map<int, Rule> rules_;           // by PvpLimit
	std::vector<int> timeLimitTipsQueue_; // seconds at which a toast warns, rising
	int timeLimit_ = 0, roundLimit_ = 0, showTime_ = 0, lastShown_ = 0;
	bool isForward_ = false, isFailTimeOut_ = false;
	uint64_t tick_ = 0;
};

} // namespace game
