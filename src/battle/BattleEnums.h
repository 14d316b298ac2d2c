#pragma once

#include <string_view>

// The numbers and texts that the battle rules share with whoever sends them operations and plays
// their action trees. They are plain whole numbers, so that they compare with what a record holds.
// clang-format off
namespace battle {

// Kinds of action nodes, in the order in which a battle tells of them.
#define BATTLE_ACTION_KINDS(X) \
	X(GAME_BEGIN, "GameBegin") X(BATTLE_BEGIN, "BattleBegin") X(TEAM_ENTER, "TeamEnter") X(GEM_BOARD, "GemBoard") \
	X(ROUND_BEGIN, "RoundBegin") X(ROUND_BEGIN_SKILL_GROUP_CD, "RoundBeginSkillGroupCd") X(ROUND_END, "RoundEnd") \
	X(BATTLE_END, "BattleEnd") X(REBIRTH_CHECK, "RebirthCheck") X(REBIRTH, "Rebirth") X(GAME_OVER, "GameOver") \
	X(CHARACTER_MOVE, "CharacterMove") X(DATA_SYNC_AFTER_MOVE, "DataSyncAfterMove") \
	X(ELIMINATE_ATTACK, "EliminateAttack") X(GEM_ATTACK, "GemAttack") X(GEM_ATTACKED, "GemAttacked") \
	X(GEM_BOARD_SKILL_GROUP, "GemBoardSkillGroup") X(GEM_CHANGE_KIND_TYPE, "GemChangeKindType") \
	X(GEM_ROUND_POINTS_SYNC, "GemRoundPointsSync") X(GEM_SELF_DESTRUCT_GROUP, "GemSelfDestructGroup") \
	X(GEM_SELF_DESTRUCT, "GemSelfDestruct") X(GEM_FILL_AFTER_DESTRUCT, "GemFillAfterDestruct") \
	X(EFFECT_BOARD_CHANGE, "EffectBoardChange") X(EFFECT_BOARD_RESET, "EffectBoardReset") \
	X(USE_SKILL_GROUP, "UseSkillGroup") X(SKILL_GROUP, "SkillGroup") X(USE_ITEM, "UseItem") X(ITEM_SKILL_GROUP, "ItemSkillGroup") \
	X(SKILL_ATTACK, "SkillAttack") X(SKILL_ATTACKED, "SkillAttacked") X(EFFECT_HIT, "EffectHit") \
	X(EFFECT_DAMAGE, "EffectDamage") X(EFFECT_DAMAGE_PERCENT, "EffectDamagePercent") X(EFFECT_CURE, "EffectCure") \
	X(SKILL_GROUP_CD_SYNC, "SkillGroupCDSync") X(CD_COUNTER_RESET, "CDCounterReset") \
	X(HERO_GENERATE_MANA, "HeroGenerateMana") X(HERO_COST_MANA, "HeroCostMana") X(HERO_PROPERTY_CHANGE, "HeroPropertyChange") \
	X(HERO_POSITION_CHANGE, "HeroPositionChange") X(HERO_DEAD, "HeroDead") X(HERO_REVIVAL, "HeroRevival") \
	X(HERO_BECOME_GHOST, "HeroBecomeGhost") X(HERO_GHOST_OVER, "HeroGhostOver") \
	X(HERO_REINCARNATION, "HeroReincarnation") X(REMOVE_REINCARNATION, "RemoveReincarnation") \
	X(BUFF_ADD, "BuffAdd") X(BUFF_RESIST, "BuffResist") X(BUFF_DESTROY, "BuffDestroy") X(BUFF_LIFE_UPDATE, "BuffLifeUpdate") \
	X(BUFF_PARAMETER_UPDATE, "BuffParameterUpdate") X(BUFF_TRIGGER_GROUP, "BuffTriggerGroup") \
	X(BUFF_ATTACK, "BuffAttack") X(BUFF_ATTACKED, "BuffAttacked") \
	X(FOLLOWER_CREATE, "FollowerCreate") X(FOLLOWER_TOP_HP_SYNC, "FollowerTopHPSync") X(FOLLOWER_SKILL_GROUP, "FollowerSkillGroup") \
	X(FIELD_SKILL_LIST_SYNC, "FieldSkillListSync") X(FIELD_SKILL_ROUND_SYNC, "FieldSkillRoundSync") \
	X(FIELD_SKILL_ATTR_SYNC, "FieldSkillAttrSync") X(FIELD_SKILL_GROUP, "FieldSkillGroup") \
	X(GM_PROPERTY_CHANGE, "GMPropertyChange") X(GM_BUFF_CHANGE, "GMBuffChange")

struct ActionEnum {
	enum Type : int {
		NONE,
#define X(name, words) name,
		BATTLE_ACTION_KINDS(X)
#undef X
		COUNT // one more than the last kind
	};
	static std::string_view name(int kind);  // "HERO_DEAD"; "" for an unknown one
	static std::string_view words(int kind); // "HeroDead", which the playback classes are named after
};

struct OpType {
	enum Type : int {
		SWAP_GEM = 1, USE_GEM, BOOM_GEM, USE_SKILL, BOOM_GEM_END, START_GAME, NEW_GAME,
		USE_ITEM, ENEMY_USE_SKILLS, FLEE, GM_PROP_CHANGE, GM_BUFF_CHANGE, REBIRTH, OVER,
	};
	static std::string_view name(int type);
};

struct BattleMsgType {
	enum Type : int { BATTLE_OP = 1, BATTLE_COMMON_COMMAND };
};
struct BattleCommonCommandID {
	enum Type : int { ShowLogSwitch = 1, PexDebugFuncSwitch, PexMemoryQuery };
};

struct BattleSide {
	static constexpr const char *ATTACKER = "attacker", *DEFENDER = "defender";
};

// What an effect does. Rows of skills, buffs and items name these by text, as "DAMAGE".
#define BATTLE_EFFECT_TYPES(X) \
	X(CURE, 1) X(ATTR_ADD, 2) X(DAMAGE, 3) X(HP_PER_CHANGE, 4) X(INCREASE_MANA, 5) X(DECREASE_MANA, 6) X(ADD_BUFF, 7) \
	X(DISPERSE, 8) X(REVIVAL, 9) X(CHASE_DAMAGE, 10) X(SPATTER, 11) X(BOARD_RESET, 15) X(BOARD_CHANGE, 16) X(GEM_KIND, 17) \
	X(FOLLOWER, 18) X(REINCARNATION, 19) X(POSITION_CHANGE, 20) X(CD_RESET, 21) \
	X(DIRECT_DAMAGE, 26) X(DIRECT_CURE, 27) X(DIRECT_MANA, 28) X(HP_TO_DAMAGE, 29) X(MANA_TO_DAMAGE, 30) \
	X(DAMAGE_TO_CURE, 31) X(STEAL_BUFF, 32) X(GEM_DAMAGE, 99)

struct EffectTypeEnum {
	enum Type : int {
		NONE = 0,
#define X(name, number) name = number,
		BATTLE_EFFECT_TYPES(X)
#undef X
	};
	static int fromName(std::string_view name); // NONE for an unknown one
};

struct BuffLifeType {
	enum Type : int { ROUND_DECREASE = 1, PERMANENT, TRIGGER_DECREASE };
};
struct BuffShowType {
	enum Type : int { None, Normal, Special, Partial, TalentBuffTrigger };
};
struct RestrainType {
	enum Type : int { NORMAL = 1, RESTRAIN, RESTRAINED };
};
struct UnitDataType {
	enum Type : int { Hero = 2, Monster, Boss, Reincarnation };
};
struct TargetType {
	enum Type : int { HERO = 1, BOARD };
};
struct HeroTargetType {
	enum Type : int { DEFENDER = 1, ATTACKER };
};
// Why a unit gains mana; the last two are shown as a text on the unit.
struct GenerateManaType {
	enum Type : int { BE_HIT_BY_GEM = 1, GEM, ROUND, EFFECT, BE_USED_SKILL, BE_USED_ITEM };
};
struct FieldSkillType {
	enum Type : int { ATTRIBUTE = 1, ROUND_LOOP_SKILL };
};

// What a unit's attribute record holds, by key. Shares (…PERCENT, …RATE) are in ten-thousandths; an
// effective value is ceil(base x (1 + percent / 10000) + addition). The states at the end count their
// causes.
#define BATTLE_UNIT_ATTRIBUTES(X) \
	X(HEALTH_CURRENT, "healthCurrent") X(HEALTH_MAX, "healthMax") X(HEALTH_PERCENT, "healthPercent") X(HEALTH_ADD, "healthAdd") \
	X(MANA_CURRENT, "manaCurrent") X(MANA_MAX, "manaMax") X(MANA_SPEED, "manaSpeed") X(FACTION, "faction") \
	X(ATTACK, "attack") X(ATTACK_PERCENT, "attackPercent") X(ATTACK_ADD, "attackAdd") \
	X(DEFENSE, "defense") X(DEFENSE_PERCENT, "defensePercent") X(DEFENSE_ADD, "defenseAdd") \
	X(CRITICAL_RATE, "criticalRate") X(CRITICAL_DAMAGE, "criticalDamage") X(HIT_RATE, "hitRate") X(DODGE_RATE, "dodgeRate") \
	X(DAMAGE_PERCENT, "damagePercent") X(HURT_PERCENT, "hurtPercent") X(GEM_DAMAGE_PERCENT, "gemDamagePercent") \
	X(CURE_PERCENT, "curePercent") X(CURED_PERCENT, "curedPercent") X(REFLEX_RATE, "reflexRate") X(SHIELD, "shield") \
	X(BUFF_RESIST_RATE, "buffResistRate") X(TAUNT_STATUS, "tauntStatus") X(UN_SKILL, "unSkill") X(IN_CONFUSION, "inConfusion") \
	X(UN_ATK, "unAtk") X(UN_CURE, "unCure") X(UN_MANA, "unMana")

struct BattleUnitAttributeEnum {
	enum Type : int {
#define X(name, key) name,
		BATTLE_UNIT_ATTRIBUTES(X)
#undef X
		COUNT
	};
	static const char *key(int attribute);           // "healthMax"
	static int fromKey(std::string_view key);        // COUNT for an unknown one
};

} // namespace battle
