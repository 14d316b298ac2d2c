#pragma once

#include "server/PlayerEnum.h"

// What items, heroes, battles and message boxes have in common.
namespace game::CommonDef {

// The element of heroes, enemies and gems, and the words for it in the names of effects and pictures.
ENUM(AttributeType, FIRE = 1, ICE, NATURE, DARK, HOLY);
inline constexpr auto AttributeType2Str =
	lookup<int, const char *>({{1, "Fire"}, {2, "Ice"}, {3, "Nature"}, {4, "Dark"}, {5, "Holy"}});
inline constexpr auto AttributeType2Str2 =
	lookup<int, const char *>({{1, "fire"}, {2, "ice"}, {3, "nature"}, {4, "dark"}, {5, "holy"}});

// Shares are whole ten-thousandths.
inline constexpr int VALUE_BASE_PERCENT = 10000;
inline constexpr double VALUE_BASE_PERCENT_INVERSE = 1.0 / VALUE_BASE_PERCENT;

ENUM(QualityType, WHITE = 1, GREEN, BLUE, RED, YELLOW, ORANGE, PURPLE);
ENUM(ResourceCfgType, Avatar = 1, Icon, Frame, Scene, Quality);
ENUM(HeroCfgType, Template = 1, Avatar, Statebase, Statelevel, Statequality, Qualityup, Levelup, Intimacy);
ENUM(CommonTipType, OkAndCancel = 1, Ok, Cancel, None);
ENUM(FaceTowards, FORWARD = 0, LEFT, RIGHT);
// Places in a minister's list of facings: one above 0 mirrors the avatar there.
ENUM(MinisterFaceToIndex, CONGRESS = 1, COLLECT, PRODUCE, SEARCH);

inline constexpr auto HeroAttributeIcon = lookup<int, const char *>({{HeroAttributeEnum::ATTACK, "icon_hero_11.png"},
																	 {HeroAttributeEnum::DEFENSE, "icon_hero_12.png"},
																	 {HeroAttributeEnum::HEALTH_MAX, "icon_hero_13.png"},
																	 {HeroAttributeEnum::CRITICAL_RATE, "icon_guard_04.png"},
																	 {HeroAttributeEnum::MANA_INIT_PER, "icon_hero_28.png"}});

struct AttributeTip {
	int title = 0, desc = 0; // texts
};
inline constexpr auto HeroAttributeTip = lookup<int, AttributeTip>({{HeroAttributeEnum::ATTACK, {790053, 790054}},
																	{HeroAttributeEnum::DEFENSE, {790055, 790056}},
																	{HeroAttributeEnum::HEALTH_MAX, {790057, 790058}},
																	{HeroAttributeEnum::CRITICAL_RATE, {790059, 790060}},
																	{HeroAttributeEnum::MANA_INIT_PER, {790101, 790102}}});

} // namespace game::CommonDef
