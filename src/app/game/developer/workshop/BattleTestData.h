#pragma once

#include "engine/base/Value.h"

#include <optional>

namespace game::developer {

// What developers want battles to be like. It stays when the tools that have set it are closed, and counts from the next battle
// on; the flags from the player's next turn on. The server takes no report of a battle that it has begun otherwise.
struct BattleTestData {
	std::optional<int64_t> randSeed;
	std::optional<int> waveIndex; // the wave that comes first
	bool Flag_autoFight = false, Flag_BattleSpeedUp = false;
	Value gemSpawnList; // lists of gem configuration ids, which come first; nothing: none

	static BattleTestData &current();
	static void setTimeScale(double scale); // of the battle that runs, else of the next one; also what the player's switch sets

	// Of a battle that is fought on this device alone, battleData may tell itself: randSeed, waveCount, elimWeightID and
	// initElimWeightID, or gameCfg, all that is played, in place of everything else.
	static Value prepare(const Value &battleData, const Value &gameCfg);
	static void turnBegins(); // the player is to move

private:
	std::optional<double> timeScale_; // waits for a battle
};

} // namespace game::developer
