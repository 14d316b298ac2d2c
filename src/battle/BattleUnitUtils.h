#pragma once

#include "engine/base/Value.h"

namespace battle {

// Makes the units, teams and records that a battle starts from, out of the configuration tables:
// hero_template, monster_state, boss_state, skill_active, guard_base, guard_level, battle_section,
// elim_weight, gem_spawn, decorate. Missing tables and rows leave their part out.
class BattleUnitUtils {
public:
	explicit BattleUnitUtils(engine::Value tables) : tables_(std::move(tables)) {} // by name, each with its rows by id

	// A hero as a unit: {hero {attributes, heroID, level, ...}, posID, avatarID, unitDataType}.
	// unitData {unitID, level, skillLevel, quality, breakLv, talentLv, positionLv, skinID}; troop {troopsID, level} or
	// nothing; family {familyID, num} or nothing.
	engine::Value createCombatUnit(const engine::Value &unitData, const engine::Value &troop = {},
								   const engine::Value &family = {}) const;
	// A monster or boss of a wave; its strength in ten-thousandths of its row.
	engine::Value createMonster(int id, int strength = 10000) const;

	// {heroInfos [{posID, heroID, level, quality, skillLv, breakLv, talentLv}], troopInfos [{posID, troopsID, level}], itemInfos}
	// as the attacking side: {teamConfig [team], troopInfos, itemInfos [{itemID, num}]}.
	engine::Value makewarPartyPackaging(const engine::Value &party) const;
	// A stage of battle_section with that side against it, as Battle takes it. Nothing when there is no such stage.
	// setting, in place of what its row says, all optional: {strength, roundLimit, fieldIDs, elimWeightID, and leftHp: what the
	// enemies of the last wave still have, in their order; heroCorrection, titanCorrection: what the blows of either side come
	// to}.
	engine::Value makeStage(int sectionID, const engine::Value &forceParty, int64_t randSeed, bool male = true,
							const engine::Value &setting = {}) const;

	// Two sides of heroes against each other; the defenders stand in a formation over all columns and act by themselves.
	// setting {fieldIDs, roundLimit, elimWeightID, cdCounterInit}, all optional.
	engine::Value makeVersus(const engine::Value &forceParty, const engine::Value &defenderForceParty, int64_t randSeed,
							 const engine::Value &setting = {}) const;

	// Power: one number for how strong somebody is, by one formula wherever it is shown. A team's is that of its units, with
	// what families and troops add; a kingdom's begins with its heroes, each alone.
	int calculateTroopAddPower(int troopsID, int level) const;
	int powerOf(const engine::Value &unit) const; // of a unit made here
	int powerOfTeam(const engine::Value &team) const;
	struct HeroState {
		int heroID = 0, level = 1, quality = 1, breakLv = 0, talentLv = 0, positionLv = 0;
	};
	int powerOf(const HeroState &hero) const; // alone
	// By how much broken limits, a talent, and the heroes of a family beside each other make each one stronger, in
	// ten-thousandths.
	static int breakShare(int breakLv);
	static int talentShare(int talentLv);
	static int familyShare(int members);
	static int skillShare(int level);                              // what a skill of that level does, of what it does at first
	void ceilUnitAttributeValue(const engine::Value &teams) const; // rounds up in place

private:
	struct Strength {
		int64_t attack = 0, defense = 0, health = 0;
		int power() const { return static_cast<int>(attack * 2 + defense + health / 10); }
	};
	static Strength strengthOf(const engine::Value &row, const HeroState &hero, int familyMembers);
	const engine::Value &row(const char *table, int id) const { return tables_[table][id]; }
	const engine::Value &troopLevel(int troopsID, int level) const
	{
		return row("guard_level", row("guard_base", troopsID)["growth"].toInt() * 100 + level);
	}
	engine::Value skillGroups(const engine::Value &groups, int level) const;
	engine::Value tables_;
};

// Answers about rows and records that more than one part of the game asks.
struct BattleCfgUtils {
	static bool checkIsMonsterTitan(const engine::Value &monsterRow) { return monsterRow["monsterType"].toInt() == 5; }
	static bool checkIsMonsterMythTitan(const engine::Value &monsterRow) { return monsterRow["monsterType"].toInt() == 6; }
	// Whether the scene changes between waves, and whether the battlefield moves forward instead.
	static std::pair<bool, bool> checkIsSceneChangeForWave(const engine::Value &fieldIDs);
	// {hero id: {familyID, num}}: how many heroes of its family each one has beside it, itself included.
	static engine::Value make_familyInfoMap_from_heroInfos(const engine::Value &heroInfos, const engine::Value &heroTemplates);
	// The group that an enemy is about to use, by its mana, from the records of TEAM_ENTER; nothing when it has none.
	static engine::Value getShowSkillGroup(const engine::Value &skillGroups, int64_t mana);
};

} // namespace battle
