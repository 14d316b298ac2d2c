/*
 * Gives lists of heroes, their details, formations and quality upgrades common numbers, and tables
 * from those numbers to icons, colours and numbered texts. Most tables are keyed by bare numbers
 * from 1, so they depend on the order of the matching enum or data and have to change with it.
 * Some names occur both here and inside gHeroDef with other members, so the qualifier matters.
 */
#pragma once

#include "engine/base/Enum.h"
#include "engine/base/Geometry.h"

// Heroes, their lists and formations.
namespace game {

ENUM(gHeroSortType, power = 1, rarity, element, party, quality, level, templatePower);
ENUM(gHeroSkillType, Active = 1, Passive, Dispatch);
// All takes 1, which moves the elements up by one: Fire is 2 here but 1 in ResonanceIcons.
// Subtract 1 to get from a filter to that key.
ENUM(gHeroCampFilterType, All = 1, Fire, Ice, Nature, Dark, Holy);
ENUM(gPartyLimitSource, Battle = 1, Hero);
ENUM(gPartyFailType, Prohibit = 1, Limit);
ENUM(gPartyHeroType, Join = 1, Nomal, Prohibit); // what a party list says of a hero
inline constexpr auto gPartyName = lookup<int, int>({{1, 310002}, {2, 310003}, {3, 310004}, {4, 310005}, {5, 310006}});
ENUM(gPartySource, Chapter = 1, HeroList, BossInvade);
// The texts aren't in the order of the keys: 1 has the last of the three numbers, 140024.
inline constexpr auto gHeroDetailAttributeNameTxt = lookup<int, int>({{1, 140024}, {2, 140022}, {3, 140023}});
ENUM(gHeroWork, Report = 1);
ENUM(gHeroLimitLvType, limitLv = 1, maxLv);
ENUM(gHeroQualityUpNeedHeroType, DESINGEDHERO = 1, NONDESINGEDHERO, HEROITSELF);
// The upgraded hero comes first, so cost hero n has position n + 1: costHero6 is 7.
ENUM(gHeroQualityUpPos, upHero = 1, costHero1, costHero2, costHero3, costHero4, costHero5, costHero6);
// READY is 2 here, but 2 is MAX in gHeroDef::QualityUpHeroState; only INVALID and UP agree.
ENUM(gQualityUpHeroState, INVALID = 0, UP, READY, CANNOT, FORBID);
ENUM(gQualityUpHeroMsgType, power = 1, attack, defense, health, maxLv, skillLimit);
// The keys are the values of gQualityUpHeroMsgType, so 1 is the icon for power and 6 the one for
// skillLimit.
inline constexpr auto gQualityUpHeroMsgTypeIcon = lookup<int, const char *>({{1, "icon_hero_21.png"},
																			 {2, "icon_hero_11.png"},
																			 {3, "icon_hero_12.png"},
																			 {4, "icon_hero_13.png"},
																			 {5, "icon_hero_18.png"},
																			 {6, "icon_hero_19.png"}});
namespace gHeroAvatarType {
inline constexpr const char *NORMAL = "normal", *PALACE = "palace", *SKIN = "skin";
}
ENUM(gHeroSortContact, GREATER = 1, LESS);

namespace gHeroDef {

ENUM(Identity, BEAUTY = 1, MINISTER, NONE);
ENUM(PartyFilterType, POSITIVE = 1, REVERSE, NONE);
ENUM(AttributeFormulaType, HEALTH_MAX = 1, ATTACK, DEFENSE, HIT_LEVEL, DODGE_LEVEL, CRITICAL_LEVEL, TOUGHNESS_LEVEL, KILL_LEVEL,
	 GUARD_LEVEL);
ENUM(DetailOpenView, heroListView = 1, troopSelectView);
inline constexpr auto HeroFactionName = lookup<int, int>({{1, 140149}, {2, 140150}, {3, 140151}, {4, 140152}, {5, 140153}});
ENUM(HeroLimitType, Immediate = 0, Operating);
inline constexpr auto HeroRarityTxt = lookup<int, const char *>({{1, "D"}, {2, "C"}, {3, "B"}, {4, "A"}, {5, "S"}, {6, "SS"}});
// Same keys as HeroRarityTxt. Rarities 1 and 2, D and C, share a colour, so colour alone doesn't
// tell them apart.
inline constexpr auto HeroRarityTxtColor = lookup<int, Color>(
	{{1, {53, 161, 47}}, {2, {53, 161, 47}}, {3, {71, 98, 236}}, {4, {136, 87, 233}}, {5, {225, 174, 57}}, {6, {223, 67, 57}}});
inline constexpr auto ManaSpeedIconID =
	lookup<int, int>({{1, 101150114}, {2, 101150115}, {3, 101150116}, {4, 101150117}, {5, 101150118}});
inline constexpr auto FeatureText = lookup<int, int>({{1, 140186}, {2, 140187}, {3, 140188}});
ENUM(AvatarGender, UNDEFINED = 0, Male = 10, Female = 20);
ENUM(AvatarFeature, gentle = 1, noble, Older, soldier, trick, wild, young, dog);
// The member's name; a feature's is the selector of the characters' voices.
inline std::string_view AvatarGenderStr(int gender)
{
	return membersOf<AvatarGender>().name(gender);
}
inline std::string_view AvatarFeatureStr(int feature)
{
	// Since the name selects a voice, the spelling and case of the members count: 3 gives Older
	// with a capital, while 1 gives gentle.
	return membersOf<AvatarFeature>().name(feature);
}
ENUM(ListType, UNLOCK = 1, TITLE, LOCK);
ENUM(QualityUpHeroState, INVALID = 0, UP, MAX);
inline constexpr auto ResonanceIcons = lookup<int, const char *>({{1, "resonance_hero_fire.png"},
																  {2, "resonance_hero_ice.png"},
																  {3, "resonance_hero_nature.png"},
																  {4, "resonance_hero_dark.png"},
																  {5, "resonance_hero_holy.png"}});

} // namespace gHeroDef

} // namespace game
