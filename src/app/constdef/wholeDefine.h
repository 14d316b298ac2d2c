#pragma once

#include "engine/base/Enum.h"

// Small states that screens share.
namespace game {

ENUM(gLanguage, ALL = 0, ZH_CN, EN, ARAB, DE, FA, ES, FR, RU, IT, PT, TR);
ENUM(gStatus, NO = 0, YES, NONE, CLOSE = 0, OPEN);
ENUM(gServerStatus, NORMAL = 1, MAINTENANCE);
ENUM(gDay, DAY_TIME = 1, DAY_DUSK, DAY_NIGHT, DAY_DAWN); // the part of the day, as ZadaDGetDayPeriod tells it
ENUM(gGameImgQuality, LOW = 0, MEDIUM, HIGH, MAX);
ENUM(gNewGuideStepStatus, CLOSE = 0, START, COMPLETE);
ENUM(gMenuAction, SHOW = 1, HIDE, ACTION_SHOW, ACTION_HIDE, UPDATE);

// The tilted world map, in degrees about x, y and z.
struct MapRotation {
	double x = 0, y = 0, z = 0;
};
inline constexpr double gWorldMapRotation3D_X = -20;
inline constexpr MapRotation gWorldMapRotation3D{gWorldMapRotation3D_X}, gWorldMapRotation3DBack{-gWorldMapRotation3D_X};
inline constexpr MapRotation gWorldMapRotation2D{};

inline constexpr bool gIsGameHeighQuality = false;
inline constexpr int gSystemNoticeExpireTime = 1800;

// Lists: whether all cells have one given size, on which edge the pull-for-more label sits (none hides it),
// where the first cell sits, and whether the list snaps to a selected cell (wheel) or only selects it (slide).
// "bottom" moves few cells up to the view's top, "bottom_only" leaves them below.
ENUM(gScrollViewNodeSizeType, fixed = 1, dynamic);
ENUM(gScrollViewDragTipType, none = 1, top, bottom, left, right);
ENUM(gScrollViewNodeDirection, top = 1, bottom, bottom_only, left, right);
ENUM(gScrollViewType, default_ = 1, wheel, slide);

ENUM(gMildGuideTabID, GOTO_CHAPTER_SECTION = 1000100, HANDLE_GOVERNMENT_AFFAIRS = 1000200, GOT_PLAYER_LVL_UP = 1000300);
ENUM(gMildGuideID, GOTO_CHAPTER_SECTION_1_2 = 90000100, GOTO_CHAPTER_SECTION_1_3 = 90000200, GOT_PLAYER_LVL_UP_3 = 90000300,
	 HANDLE_GOVERNMENT_AFFAIRS = 90000400, GOTO_CHAPTER_SECTION_1_4 = 90000500, GOTO_CHAPTER_SECTION_1_5 = 90000600);

} // namespace game
