#pragma once

#include "battle/BattleBatch.h"

#include <deque>
#include <map>

namespace game {

// Fights the batches that the workshop orders, one after the other and beside the game, which goes on as smoothly as before.
class BattleTrials {
public:
	static const battle::BattleUnitUtils &units(); // of the tables that the game has

	// {weightConfig, fieldIDs, formulaBattleType, cdCounterInit, attacker, defender, times}; both sides, the weights and the
	// counters are JSON texts. Its end is told by MESSAGE_TEST_BATTLE_AI_TEST {battleData}.
	void order(const Value &request);
	void update(); // each frame
	void clear();

	struct Progress {
		int done = 0, times = 0; // times 0: nothing is fought
	};
	Progress progress() const;
	static constexpr int toldBattles = 10; // the first ones of a batch
	Value actionLists() const;             // of the latest batch: what each of them told, root by root, in words

private:
	struct Batch;
	void start(const Value &request);
	std::deque<Value> waiting_;
	std::shared_ptr<Batch> running_;
	std::vector<std::vector<std::string>> told_;
};

} // namespace game
