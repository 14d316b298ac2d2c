/*
 * Numbers the kinds and states that the partner screens tell apart, and maps plain numbers to
 * pictures, colours, texts and stages. The enums count from 1, so 0 is none of their values.
 */
#pragma once

#include "engine/base/Enum.h"
#include "engine/base/Geometry.h"

// Partners.
namespace game::BeautyDef {

ENUM(CfgType, AWARD = 1, BANQUET, BANLV, INTIMATE, PARTNER, RELATIONSHIP, CHILD, LVSTAGE, CLANATTR);
ENUM(lockStateType, UNLOCK = 1, READ, LOCK);
ENUM(HaremBtnIndex, ROOM = 1, HALL, CHILD);
ENUM(BeautyListItemType, TITLE = 1, BEAUTY);
ENUM(AwardType, TIMESNOTENOUGH = 1, NUMNOTENOUGH, OK);
ENUM(SexType, MALE = 1, FEMALE);
ENUM(TimesStateType, NOTENOUGH = 1, FULL, NORMAL, MAXLIMIT);
ENUM(RewardStateType, NOTENOUGH = 1, GET, RECEIVED);

// The keys go in tens, and 10 and 20 share a frame; a number between them, such as 15, has no
// entry.
inline constexpr auto BeautyFrameIcon = lookup<int, const char *>({{10, "frame_harem_07.png"},
																   {20, "frame_harem_07.png"},
																   {30, "frame_harem_08.png"},
																   {40, "frame_harem_09.png"},
																   {50, "frame_harem_10.png"},
																   {60, "frame_harem_11.png"},
																   {70, "frame_harem_12.png"}});
// 4 is holy and 5 dark here, the other way round than CommonDef::AttributeType.
inline constexpr auto BeautyAttributeTypeIcon = lookup<int, const char *>({{1, "skin_2_gem_fire.png"},
																		   {2, "skin_2_gem_ice.png"},
																		   {3, "skin_2_gem_nature.png"},
																		   {4, "skin_2_gem_holy.png"},
																		   {5, "skin_2_gem_dark.png"}});
inline constexpr auto RelationshipColor = lookup<int, Color>(
	{{1, {68, 240, 104}}, {2, {68, 169, 240}}, {3, {181, 68, 240}}, {4, {230, 230, 210}}, {5, {128, 128, 128}}});
// Has the same keys as RelationshipColor, so a new type needs an entry in both.
inline constexpr auto RelationshipTypeName = lookup<int, int>({{1, 460073}, {2, 460074}, {3, 460075}, {4, 460076}, {5, 460077}});
// The ids don't follow the order of the stages: 860400004 is the first and 860400001 the second.
inline constexpr auto StageIndexBySight =
	lookup<int, int>({{860400001, 2}, {860400002, 4}, {860400003, 5}, {860400004, 1}, {860400005, 3}});
// The reverse of StageIndexBySight. Change both together, or a stage won't lead back to its own
// id.
inline constexpr auto StageSightByIndex =
	lookup<int, int>({{1, 860400004}, {2, 860400001}, {3, 860400005}, {4, 860400002}, {5, 860400003}});

} // namespace game::BeautyDef
