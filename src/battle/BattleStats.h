#pragma once

#include <map>

#include "battle/BattleUnit.h"

namespace battle {

// What a battle counts for its report: gems by column and faction, combos, kills, items.
class BattleStats {
public:
	struct Column {
		int eliminateNum = 0;
		int64_t damage = 0, gemMana = 0;
	};
	struct Faction {
		int eliminateNum = 0, hitNum = 0, critNum = 0;
		int64_t damage = 0, maxDamage = 0;
		int matches[8] = {}; // as below
	};

	Column columns[8];
	Faction factions[8];
	int matches[8] = {};     // by length of the line; 1: set off by a tap
	int specials[8][2] = {}; // by effect: made, set off
	int combos[32] = {};
	int eliminateTotalNum = 0, totalRound = 0;
	int64_t directDamage[2] = {}; // by skills and attacks, without gems and buffs
	int64_t totalDamage[2] = {};
	std::map<int, int> kills, items; // by monster and item id

	engine::Value recordData(const std::vector<Unit> &attackers, const std::vector<std::vector<Unit>> &defenders) const;
	engine::Value killData() const;
	int highestCombo() const;
	int specialsUsed() const;
	engine::Value spGemData() const;
};

} // namespace battle
