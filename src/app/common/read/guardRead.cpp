/*
 * Reads the tables of the guard: guard_base tells what a kind of troop is, and its growth and
 * rarity lead on to the rows of guard_level and guard_merge. Single settings come from row 1 of
 * guard_variable.
 */
#include "app/common/read/guardRead.h"

#include "app/common/ConfigManager.h"
#include "app/constdef/GuardDef.h"

namespace game::GuardRead {

static Value variable(const char *name)
{
	return gConfig->getServerTable("guard_variable")[1][name];
}

Value getGuardBaseCfg(int64_t troopID)
{
	return gConfig->getServerTable("guard_base")[Value(troopID)];
}
std::vector<Value> getGuardBaseRarityList(int rarity)
{
	std::vector<Value> kinds;
	for (const Value &row : gConfig->getServerTable("guard_base").items())
		if (row["rarity"] == rarity)
			kinds.push_back(row);
	return kinds;
}

Value getGuardLevelUpSingleCfg(int64_t troopID, int level)
{
	// Kinds with the same growth share their levels. Growth 3 at level 12 is row 312, so levels
	// have to stay below 100 or they would run into the next growth.
	return gConfig->getServerTable("guard_level")[getGuardBaseCfg(troopID)["growth"].toInt() * 100 + level];
}
int getGuardMaxLevel(int64_t troopID)
{
	int level = 1;
	// The highest level is the first that needs no experience; the table holds no number for it.
	while (getGuardLevelUpSingleCfg(troopID, level)["expNeed"].toWhole())
		level++;
	return level;
}
int64_t countCurrentToMaxLevelExp(int64_t troopID, int level)
{
	int64_t sum = 0;
	// The need of the given level counts in full. With needs of 100, 200 and 0, level 1 gives 300
	// and level 2 gives 200.
	for (; int64_t need = getGuardLevelUpSingleCfg(troopID, level)["expNeed"].toWhole(); level++)
		sum += need;
	return sum;
}

int getGuardFeedLimit()
{
	return variable("feedLimit").toInt();
}
Value getGuardMergeCost(int64_t troopID, int level)
{
	Value kind = getGuardBaseCfg(troopID);
	int cost = kind["attributeType"] == GuardDef::GuardAttributeType::Exp ? GuardDef::guardMergeCostType::EXP
																		  : GuardDef::guardMergeCostType::NORMAL;
	// The row is the kind of cost times 10 plus the rarity, so rarities must have one digit. Its
	// lists exp and needResource run side by side, with the level as the place in both.
	Value row = gConfig->getServerTable("guard_merge")[cost * 10 + kind["rarity"].toInt()];
	return row["exp"].at(level) ? Value::table({{"exp", row["exp"].at(level)}, {"needResource", row["needResource"].at(level)}})
								: Value();
}
int64_t getGuardFeatCost()
{
	return variable("needResource").at(1).at(3).toWhole(1);
}
std::string getMercenaryHeadIcon(int camp)
{
	for (const Value &one : variable("mercenaryHeadIcon").items())
		if (one.at(1) == camp)
			return one.at(2).toText();
	return "";
}
Value getMercenaryName()
{
	return variable("mercenaryName");
}

} // namespace game::GuardRead
