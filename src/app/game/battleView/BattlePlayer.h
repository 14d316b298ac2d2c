#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/game/battleView/BattleLogs.h"
#include "app/game/battleView/BattlePreprocess.h"

namespace game {

// Plays what the battle rules tell, on the battle's screen.
//
// Each MESSAGE_BATTLE_PLAY_ACTION brings the root of one action tree. It is preprocessed at once, so that all logical
// state is ahead of the screen, and played in its turn: roots start in the order of their coming, one of a SEQUENCE kind
// alone, neighbours of PARALLEL kinds side by side. What plays a node is a class of battleActions/.
class BattlePlayer : public vandoContext {
public:
	STEPS(BattlePlayer, s1, event)

	void setBattleView(const ViewRef<BattleView> &view);
	void markFleeBattle() { flag_isFleeBattle_ = true; } // the end goes to the host from now on
	void recordOp(const Value &opData) { logs_->recordOp(opData); }
	const std::vector<std::string> &actionLogs() const { return logs_->actionLogs; }
	const std::vector<Value> &opLogs() const { return logs_->opLogs; }
	bool isPlaying() const { return cs_ || cp_ || actionIndex_ < subActions_.size(); }
	void dumpActionTree() const;

private:
	void s1();
	void playAction(const Value &message);
	void scan();
	void start(const Value &root, bool isAlone);

	std::unique_ptr<BattleLogs> logs_;
	BattlePreprocess battlePreprocess_;
	ViewRef<BattleView> battleView_;
	std::vector<Value> subActions_; // all roots, as they came
	size_t actionIndex_ = 0;        // the next one to start
	int cs_ = 0, cp_ = 0;           // that play alone, and side by side
	bool flag_isFleeBattle_ = false;
};

} // namespace game
