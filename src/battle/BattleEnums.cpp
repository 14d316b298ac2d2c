/*
 * Turns the battle's enum numbers into texts and texts back into numbers. Apart from the OpType
 * names, the tables and comparisons are expanded from the same macro lists that declare the enums,
 * so an entry added to a list reaches both sides in the same order.
 */
#include "battle/BattleEnums.h"

namespace battle {

std::string_view ActionEnum::name(int kind)
{
	// The empty first entry fills the place of NONE, so that a kind is its own index.
	static constexpr std::string_view names[] = {"",
#define X(name, words) #name,
												 BATTLE_ACTION_KINDS(X)
#undef X
	};
	return kind > NONE && kind < COUNT ? names[kind] : "";
}

std::string_view ActionEnum::words(int kind)
{
	static constexpr std::string_view names[] = {"",
#define X(name, words) words,
												 BATTLE_ACTION_KINDS(X)
#undef X
	};
	return kind > NONE && kind < COUNT ? names[kind] : "";
}

std::string_view OpType::name(int type)
{
	// Written by hand: a new operation needs its name here at the index of its number, before OVER
	// moves on.
	static constexpr std::string_view names[] = {
		"",         "SWAP_GEM",         "USE_GEM", "BOOM_GEM",       "USE_SKILL",      "BOOM_GEM_END", "START_GAME", "NEW_GAME",
		"USE_ITEM", "ENEMY_USE_SKILLS", "FLEE",    "GM_PROP_CHANGE", "GM_BUFF_CHANGE", "REBIRTH",      "OVER"};
	return type >= SWAP_GEM && type <= OVER ? names[type] : "";
}

int EffectTypeEnum::fromName(std::string_view name)
{
#define X(type, number)                                                                                                          \
	if (name == #type)                                                                                                           \
		return number;
	BATTLE_EFFECT_TYPES(X)
#undef X
	return NONE;
}

static constexpr const char *attributeKeys[] = {
#define X(name, key) key,
	BATTLE_UNIT_ATTRIBUTES(X)
#undef X
};

const char *BattleUnitAttributeEnum::key(int attribute)
{
	return attribute >= 0 && attribute < COUNT ? attributeKeys[attribute] : "";
}

int BattleUnitAttributeEnum::fromKey(std::string_view key)
{
	// An unknown key runs the search to its end and so gives COUNT.
	int found = 0;
	while (found < COUNT && key != attributeKeys[found])
		found++;
	return found;
}

} // namespace battle
