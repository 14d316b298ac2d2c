#pragma once

#include <functional>

#include "battle/AssistantPlan.h"

namespace battle {

// Plays for the player: auto battle, hints, and the battles that nobody watches.
struct BattleAssistant {
	// What one gem is worth when it bursts; asked for every gem that a move would reach.
	using Worth = std::function<int64_t(const Gem &gem)>;
	// What counts before that: the move with the smallest rank. Asked once a move, which has just been made; no "to": a tap.
	using Rank = std::function<std::vector<int64_t>(const Gem &from, const Gem *to)>;

	// The move with the highest worth as an operation, SWAP_GEM or USE_GEM; nothing when there is none.
	static engine::Value bestMove(GemBoard &board, const Worth &worth, const Rank &rank = {});
	static engine::Value bestMove(const engine::Value &allGemList, const engine::Value &gemKindCfgs, const Worth &worth);

	// The player's next operation {opType, opParam}: a skill that is ready and useful, else the best move.
	// Without a living hero it gives up; nothing when the battle isn't waiting for him.
	static engine::Value nextOperation(const Battle &battle, const BattleConfig &config, const AssistantPlan &plan = {});

	// Plays a battle from where it stands to its end; told is given every root. True when it is won.
	static bool playOut(Battle &battle, const BattleConfig &config,
						const std::function<void(const engine::Value &root)> &told = {}, const AssistantPlan &plan = {});
};

} // namespace battle
