#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/base/Fields.h"

namespace battle {

// Shares and rates are in ten-thousandths throughout.

// One thing that a skill, buff, item, gem or field does to one target:
// {type: "DAMAGE", value: 15000, of: "attack", add, rate, id, count, life, attribute, when, whenValue}
struct EffectRow {
	enum Of { attack, defense, healthMax, targetHealthMax, targetHealthCurrent, targetHealthLost, damageDone };
	enum When { always, targetHealthBelow, targetHealthAbove, targetHasDebuff, selfHealthBelow, targetFaction };
	int type = 0;  // EffectTypeEnum
	int value = 0; // share of what "of" names
	int of = attack;
	int add = 0;        // and this much on top
	int rate = 10000;   // how often it happens
	int id = 0;         // the buff, follower, form, gem kind or faction it is about
	int count = 1;      // how many of them
	int life = 0;       // of the buff; 0: the buff's own
	int attribute = -1; // BattleUnitAttributeEnum, for ATTR_ADD
	int when = always, whenValue = 0;
	bool good = false; // DISPERSE, STEAL_BUFF: good buffs, not bad ones
};

// Who is meant: {side: "enemy", pick: "selected", count: 1, faction: 0}
struct TargetRow {
	enum Side { enemy, own, self, cause, board }; // cause: the unit that set a buff off
	enum Pick { selected, all, random, front, lowestHealth, highestHealth, highestAttack, fullestMana, around, fallen };
	int side = enemy, pick = selected, count = 1;
	int faction = 0; // only units of this one
};

struct SkillEffectRow {
	int id = 0;
	TargetRow target;
	std::vector<EffectRow> effects;
};
using SkillEffectList = std::vector<std::pair<int, int>>; // [[skill effect id, how often]]

struct SkillActiveRow {
	int id = 0, group = 0, level = 1;
	bool isNormalAttack = false;
	int needMana = 0; // 0: the unit's whole mana, for heroes; none, for enemies
	int cd = 0;       // rounds between two uses
	SkillEffectList skillEffect;
};

struct BuffRow {
	enum On { never, enter, roundBegin, roundEnd, gemAttacked, attacked, attack, cast, kill, dead, allyDead, segmentLost };
	int id = 0, showType = 0;
	int group = 0; // buffs of one group replace each other
	bool debuff = false;
	bool passive = false; // neither death nor dispersal takes it away
	int layers = 1;
	int lifeType = 1, life = 1;
	std::vector<std::pair<int, int>> attributes; // BattleUnitAttributeEnum and what is added while it lasts
	EffectRow shield;                            // takes damage while it lasts
	int weakPoint = 0;                           // more damage from gems that come up the weak column, which changes each round
	int ghost = 0;                               // rounds that the unit fights on after a deadly hit
	int on = never, rate = 10000;
	TargetRow target;
	std::vector<EffectRow> effects;
};

struct SkillPassiveRow {
	std::vector<int> buffs; // lie on the unit from the start
	std::vector<int> teamBuffs, enemyBuffs;
};

struct FieldSkillRow {
	int id = 0, type = 0;        // FieldSkillType
	std::vector<int> loopRounds; // by the number of enemies of the first wave
	int effect = 0;              // skill effect, or for ATTRIBUTE the buff that everybody gets each loop
	int offset = 0;              // rounds that are already over at the start
};

struct FollowerRow {
	int id = 0;
	EffectRow health; // as a share of its owner
	int effect = 0;   // skill effect of its attack; 0: it only protects
};

struct ReincarnationRow {
	int id = 0, skillID = 0, life = 0; // life 0: until death
	int attackPercent = 0, defensePercent = 0, healthPercent = 0;
};

struct ItemSkillRow {
	int targetType = 0, targetParam = 0;
	SkillEffectList skillEffect;
};

struct GemKindRow {
	SkillEffectList boomEffect, destructEffect; // when burst by a match, when its rounds are up
	int ofFoes = 0;                             // the kind that enemies lay in its place: only the player bursts gems
};

// The numbers of the damage and mana rules.
struct Formula {
	int gemDamage = 7000;     // share of the attack of a faction's heroes that one of its gems carries
	int noHeroDamage = 2500;  // share of the average hero that stands in for a faction without one
	int comboDamage = 1000;   // more for each further combo
	int specialDamage = 5000; // more for a gem that a special gem burst
	int restrain = 15000, restrained = 7000;
	int criticalDamage = 15000;
	int spread = 300;                          // of chance, up and down
	int manaPerGem = 900;                      // share of the mana maximum that heroes of the gem's faction gain
	int manaPerHit = 150, manaPerRound = 1000; // the same for enemies
	int stunHits = 3;                          // weak-point hits in one round that cost the unit its move
	int maxRound = 150;                        // a battle without an end is lost then
	int comboFactor(int combo) const { return 10000 + comboDamage * std::max(0, combo - 1); } // of the damage of a move's gems
	FIELDS(gemDamage, noHeroDamage, comboDamage, specialDamage, restrain, restrained, criticalDamage, spread, manaPerGem,
		   manaPerHit, manaPerRound, stunHits, maxRound)
};

// The rows that the rules interpret, made once from the configuration tables and shared by all battles,
// also by those on other threads. Adding a hero, skill, buff, item or field adds rows, no code.
class BattleConfig {
public:
	// Tables by name: skill_active, skill_effect, skill_buff, skill_passive, skill_field, skill_follower,
	// skill_reincarnation, battle_item_skill, gem_kind, field_state, item_base, battle_formula. Each is a list of rows or a table
	// of them.
	explicit BattleConfig(const engine::Value &tables);

	const SkillActiveRow *skillActive(int id) const { return find(skillActive_, id); }
	const SkillEffectRow *skillEffect(int id) const { return find(skillEffect_, id); }
	const BuffRow *buff(int id) const { return find(buff_, id); }
	const SkillPassiveRow *skillPassive(int id) const { return find(skillPassive_, id); }
	const FieldSkillRow *fieldSkill(int id) const { return find(fieldSkill_, id); }
	const FollowerRow *follower(int id) const { return find(follower_, id); }
	const ReincarnationRow *reincarnation(int id) const { return find(reincarnation_, id); }
	const ItemSkillRow *itemSkill(int id) const { return find(itemSkill_, id); }
	const GemKindRow *gemKind(int kind) const { return find(gemKind_, kind); }
	const std::vector<int> *fieldSkillsOf(int fieldID) const { return find(field_, fieldID); }
	int skillOfItem(int itemID) const;
	const Formula &formula(int formulaBattleType) const;
	engine::Value gemKindCfgs() const { return gemKindCfgs_.clone(); }

	// What is wrong with the rows, a line each: names nobody knows, references to rows that aren't there.
	std::vector<std::string> problems() const;

private:
	template <class Row> using Rows = std::unordered_map<int, Row>;
	template <class Row> static const Row *find(const Rows<Row> &rows, int id)
	{
		auto found = rows.find(id);
		return found == rows.end() ? nullptr : &found->second;
	}
	Rows<SkillActiveRow> skillActive_;
	Rows<SkillEffectRow> skillEffect_;
	Rows<BuffRow> buff_;
	Rows<SkillPassiveRow> skillPassive_;
	Rows<FieldSkillRow> fieldSkill_;
	Rows<FollowerRow> follower_;
	Rows<ReincarnationRow> reincarnation_;
	Rows<ItemSkillRow> itemSkill_;
	Rows<GemKindRow> gemKind_;
	Rows<std::vector<int>> field_;
	Rows<int> item_;
	Rows<Formula> formula_;
	engine::Value gemKindCfgs_;
	std::vector<std::string> unknown_;
};

} // namespace battle
