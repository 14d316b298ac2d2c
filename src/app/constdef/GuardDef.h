#pragma once

#include "server/PlayerEnum.h"

// The royal guard's troops: their cards' pictures by camp, what they are good at, and the names of what they add to heroes.
namespace game::GuardDef {

ENUM(GuardAttributeType, Attack = 1, Defense, Treat, Exp); // what a troop is good at; Exp: mostly worth something to others
ENUM(guardSortType, rarity = 1, level, attributeRare);
ENUM(guardCampType, All = 1, Fire, Ice, Nature, Dark, Holy); // tabs
ENUM(guardTagType, Annexation = 1, Train);                   // ways to a higher level
ENUM(guardMergeCostType, NORMAL = 1, EXP);

inline constexpr auto GuardHeadBgIcon = lookup<int, const char *>({{1, "frame_public_guard_fire_01.png"},
																   {2, "frame_public_guard_ice_01.png"},
																   {3, "frame_public_guard_nature_01.png"},
																   {4, "frame_public_guard_dark_01.png"},
																   {5, "frame_public_guard_holy_01.png"}});
inline constexpr auto GuardHeadFrameIcon = lookup<int, const char *>({{1, "frame_public_guard_fire_02.png"},
																	  {2, "frame_public_guard_ice_02.png"},
																	  {3, "frame_public_guard_nature_02.png"},
																	  {4, "frame_public_guard_dark_02.png"},
																	  {5, "frame_public_guard_holy_02.png"}});
inline constexpr auto GuardRareIcon = lookup<int, const char *>(
	{{1, "icon_guard_09.png"}, {2, "icon_guard_08.png"}, {3, "icon_guard_10.png"}, {4, "icon_guard_11.png"}});

// What a troop adds to its hero, by AttributeTypeEnum. Others aren't shown.
struct Attribute {
	const char *icon = "";
	int name = 0, tipTitle = 0, tipDesc = 0; // texts
};
inline constexpr auto GuardAttribute =
	lookup<int, Attribute>({{AttributeTypeEnum::HERO_ATTACK_PERCENT, {"icon_hero_11.png", 140023, 790053, 790054}},
							{AttributeTypeEnum::HERO_DEFENSE_PERCENT, {"icon_hero_12.png", 140024, 790055, 790056}},
							{AttributeTypeEnum::HERO_HEALTH_PERCENT, {"icon_hero_13.png", 140022, 790057, 790058}},
							{AttributeTypeEnum::HERO_CRITICAL_PERCENT, {"icon_guard_04.png", 140027, 790059, 790060}},
							{AttributeTypeEnum::HEOR_MANA_REC_PERCENT, {"icon_guard_06.png", 383014, 790063, 790064}},
							{AttributeTypeEnum::HERO_HEALTH_CURE_PERCENT, {"icon_guard_05.png", 383013, 790061, 790062}}});

} // namespace game::GuardDef
