#pragma once

#include <deque>

#include "battle/BattleConfig.h"
#include "battle/BattleEnums.h"
#include "engine/base/Fields.h"

namespace battle {

using Attribute = BattleUnitAttributeEnum;

struct SkillGroup {
	const SkillActiveRow *row = nullptr;
	int cd = 0, cdCounter = 0, needMana = 0;
};

struct Buff {
	const BuffRow *row = nullptr;
	const struct Unit *caster = nullptr; // null: the field, an item or a gem
	int lifeCurrent = 0, lifeCfg = 0;
	int64_t shield = 0; // left of it
	int weakColumn = 0;
};

struct Follower {
	const FollowerRow *row = nullptr;
	int64_t hp = 0;
};

// What the battle report counts for a unit.
struct UnitRecord {
	int normalTimes = 0, skillTimes = 0, hitTimes = 0, dodgeTimes = 0, critTimes = 0, killTimes = 0, deadTimes = 0;
	int64_t damage = 0, hurt = 0, cure = 0, cured = 0;
	FIELDS(normalTimes, skillTimes, hitTimes, dodgeTimes, critTimes, killTimes, deadTimes, damage, hurt, cure, cured)
};

// A hero, monster or guard in a battle: its attributes, skills and what lies on it. It holds no rules
// but those of its own numbers; Battle says what happens to it.
struct Unit {
	Unit(const engine::Value &config, const BattleConfig &rows, int side, int uniqueID);

	int side = 0;                // 0 attacker, 1 defender
	int uniqueID = 0, index = 0; // its id within its side; its place, which may change
	int heroID = 0, avatarID = 0, unitDataType = 0, level = 0, star = 0, quality = 0, skillLevel = 1;
	int xMin = 0, xMax = 0, y = 0; // enemies: the board columns they cover, and their row
	bool isNoDead = false;
	int segments = 1; // of its health: each that is emptied sets off what waits for segmentLost
	int64_t attributes[Attribute::COUNT] = {};
	std::vector<SkillGroup> skillGroups;
	std::vector<int> passives;
	std::vector<Buff> buffs;
	std::deque<Follower> followers;

	bool dead = false;
	int ghostRounds = 0; // fights on although it has fallen; nothing reaches it
	// Since the player's last move: nothing but an item fills its mana before the next, so that every round ends.
	bool hasCast = false;
	int weakHits = 0;     // this round
	bool stunned = false; // misses its next move
	int64_t taken = 0;    // damage so far
	UnitRecord record;

	struct Form { // what it was before it took another form
		const ReincarnationRow *row = nullptr;
		int left = 0;
		std::vector<SkillGroup> skillGroups;
	} form;

	int64_t effective(int base) const; // ceil(base x (1 + percent) + addition), for HEALTH_MAX, ATTACK and DEFENSE
	int64_t attack() const { return effective(Attribute::ATTACK); }
	int64_t defense() const { return effective(Attribute::DEFENSE); }
	int64_t healthMax() const { return effective(Attribute::HEALTH_MAX); }
	int64_t health() const { return attributes[Attribute::HEALTH_CURRENT]; }
	int64_t mana() const { return attributes[Attribute::MANA_CURRENT]; }
	int64_t manaMax() const { return attributes[Attribute::MANA_MAX]; }
	int64_t manaLimit() const { return manaMax() - hasCast; }
	int faction() const { return static_cast<int>(attributes[Attribute::FACTION]); }
	int rate(int attribute) const { return static_cast<int>(attributes[attribute]); }
	bool is(int state) const { return attributes[state] > 0; } // TAUNT_STATUS, UN_SKILL, ...
	bool reachable() const { return !dead && !ghostRounds; }
	bool covers(int column) const { return column >= xMin && column <= xMax; }
	int segmentsLeft() const { return static_cast<int>((health() * segments + healthMax() - 1) / healthMax()); }
	int healthShare() const { return static_cast<int>(health() * 10000 / healthMax()); }

	// What it does next: a skill whose mana and cooldown are there, else the normal attack. Several that are ready take turns.
	// Null: it waits.
	SkillGroup *nextSkillGroup();
	SkillGroup *activeSkill(); // what a hero casts when its mana is full

	engine::Value reference() const; // {battleSide, uniqueID, index}
	engine::Value groupRecords() const;
	engine::Value counters() const;   // {skill group id as text: rounds}
	engine::Value teamRecord() const; // its entry of a team configuration
};

int64_t limited(int attribute, int64_t value); // within what an attribute may hold
const char *sideName(int side);
int sideNumber(const engine::Value &name); // -1 for neither

} // namespace battle
