#include "battle/BattleStats.h"

#include "battle/gem/GemMatchDefines.h"

using engine::Value;

namespace battle {

// Maps of the report have numbers written as texts for keys, since it travels as JSON.
static Value unitRecords(const std::vector<Unit> &units)
{
	Value table = Value::table();
	for (const Unit &unit : units) {
		Value record = engine::toRecord(unit.record);
		record.set("heroID", unit.heroID);
		table.set(std::to_string(unit.uniqueID), record);
	}
	return table;
}

static Value byNumber(const std::map<int, int> &counts)
{
	Value table = Value::table();
	for (auto [id, count] : counts)
		table.set(std::to_string(id), count);
	return table;
}

Value BattleStats::recordData(const std::vector<Unit> &attackers, const std::vector<std::vector<Unit>> &defenders) const
{
	Value colMap = Value::table(), gemData = Value::table(), comboMap = Value::table(), deadList = Value::list();
	Value countData = Value::table();
	for (int length : {1, 3, 4, 5})
		countData.set(std::to_string(length), matches[length]);
	for (int i = 1; i < 8; i++) {
		if (columns[i].eliminateNum)
			colMap.set(std::to_string(i), Value::table({{"eliminateNum", columns[i].eliminateNum},
														{"damage", columns[i].damage},
														{"gemMana", columns[i].gemMana}}));
		if (factions[i].eliminateNum)
			gemData.set(std::to_string(i), Value::table({{"eliminateNum", factions[i].eliminateNum},
														 {"hitNum", factions[i].hitNum},
														 {"critNum", factions[i].critNum},
														 {"damage", factions[i].damage},
														 {"maxDamage", factions[i].maxDamage}}));
	}
	for (int i = 1; i < 32; i++)
		if (combos[i])
			comboMap.set(std::to_string(i), combos[i]);
	for (const Unit &unit : attackers)
		if (unit.dead)
			deadList.push(unit.heroID);
	Value attacker = Value::table({{"eliminateTotalNum", eliminateTotalNum},
								   {"totalDamage", totalDamage[0]},
								   {"directDamage", directDamage[0]},
								   {"deadList", deadList},
								   {"colMap", colMap},
								   {"gemData", gemData},
								   {"countData", countData},
								   {"itemData", byNumber(items)},
								   {"heroData", unitRecords(attackers)},
								   {"comboMap", comboMap}});
	Value defender = Value::table({{"totalDamage", totalDamage[1]},
								   {"directDamage", directDamage[1]},
								   {"heroData", defenders.empty() ? Value::table() : unitRecords(defenders.back())}});
	return Value::table({{"totalRound", totalRound}, {"attacker", attacker}, {"defender", defender}});
}

Value BattleStats::killData() const
{
	return byNumber(kills);
}

int BattleStats::highestCombo() const
{
	for (int combo = 31; combo > 0; combo--)
		if (combos[combo])
			return combo;
	return 0;
}

int BattleStats::specialsUsed() const
{
	int used = 0;
	for (const auto &effect : specials)
		used += effect[1];
	return used;
}

Value BattleStats::spGemData() const
{
	Value table = Value::table();
	for (int effect = 1; effect <= GemEffectTypeEnum::PENTA_DIAGONAL; effect++)
		table.set(std::to_string(effect), Value::table({{"made", specials[effect][0]}, {"used", specials[effect][1]}}));
	return table;
}

} // namespace battle
