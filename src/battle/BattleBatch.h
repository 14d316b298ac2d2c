#pragma once

#include <atomic>
#include <thread>

#include "battle/AssistantPlan.h"

namespace battle {

class BattleUnitUtils;

// What many battles have come to, added up: the same whatever core fought which of them.
struct BatchFigures {
	int64_t battles = 0, won = 0, rounds = 0, maxRound = 0, minRound = 0, fallen = 0; // fallen: heroes at the end
	BattleStats::Column columns[8];
	BattleStats::Faction factions[8];
	int64_t combos[32] = {};
	std::vector<UnitRecord> heroes, enemies; // by place in the team; enemies of the last wave

	void add(const Battle &battle);
	void add(const BatchFigures &others);
	// {battleTimes, winTimes, maxRound, minRound, averageRound, colDataMap, gemDataMap, comboData, comboDataPer,
	// attackerHeroData, defenderHeroData}: maps by number as text, with each figure and, as ...Per, its share of one battle.
	engine::Value record() const;
};

// Fights one battle many times, each with a seed of its own, on all cores beside whatever else runs: its threads give way.
class BattleBatch {
public:
	struct Order {
		engine::Value record; // as Battle takes it; the seeds count from its randSeed, 1 without one
		int times = 1;
		AssistantPlan plan;
		unsigned cores = 0; // 0: all that there are
		// The first battles may be told: each root of the battle of that number, from 1. Called on any thread, but for each
		// battle on one alone.
		int told = 0;
		std::function<void(int battle, const engine::Value &root)> tell = {};
	};
	BattleBatch(std::shared_ptr<const BattleConfig> config, Order order);
	~BattleBatch(); // stops at the next battle's end
	BattleBatch(const BattleBatch &) = delete;
	BattleBatch &operator=(const BattleBatch &) = delete;

	int times() const { return order_.times; }
	int done() const { return done_; }
	bool isOver() const { return done_ == order_.times; }
	const BatchFigures &figures(); // waits for the last battle

private:
	void fight(engine::Value record, BatchFigures &sum);

	std::shared_ptr<const BattleConfig> config_;
	Order order_;
	std::atomic<int> next_ = 0, done_ = 0;
	std::atomic<bool> isStopped_ = false;
	std::vector<BatchFigures> sums_;
	BatchFigures all_;
	std::vector<std::thread> threads_; // last: they use the others
};

// Two teams against each other as the workshop fights them, made of {weightConfig, fieldIDs, formulaBattleType, cdCounterInit};
// what is missing is as the workshop begins with.
engine::Value makeTrial(const BattleUnitUtils &units, const engine::Value &attacker, const engine::Value &defender,
						const engine::Value &setting = {});
engine::Value evenWeights(); // {weightConfigInit, weightConfig...}: all elements alike

} // namespace battle
