#pragma once

#include "server/PlayerEnum.h"

// The tutorial and the story player.
namespace game::GuideDef {

using GuideEnum = serverEnum::GuideEnum;

ENUM(GuideType, Main = 1, Trigger, Mild);         // the main line, one started by a feature, one that blocks nothing
ENUM(PlotPartType, PlotCfg = 1, PlotCG, PlotPex); // from a row, a cut-scene, or a flow of its own
ENUM(PlotViewType, FullScreen = 1, Narration, PopWind, Bubble, MutiRole, Option, Story = 9, MidNarration);
ENUM(PlotBgEffectType, None = 0, FadeInOut, MoveInOut, CrazyParametric, Dreamy, Ripple, Burn, SimpleZoom, GlitchMemories,
	 Circleopen, Directionalwipe = 10, FilmBurn);
ENUM(PlotTransitionType, None = 0, Alternate, FadeInOut, Obscure);
ENUM(SeatType, Left = 1, Middle, Right); // where a speaker stands
ENUM(ImageEffectType, None = 0, MoveInOut, FadeInOut);
ENUM(CameraEffectType, None = 0, MoveLeft, MoveRight, ZoomIn, Shaking);
ENUM(FloorColorType, Normal = 0, Surprised, Happy, Angry);
ENUM(PlotImageType, AvatarSpine = 1, PlayerSelf, AvatarHead, External, Default, Partner);
ENUM(PlotNameType, PlayerSelf = -1, External = -2); // names that are not in the story: the player's, and one given from outside
ENUM(TriggerCheckType, All = 0, ViewName, GuideID = 3);
ENUM(CustomizeResType, Gem = 1, Enemy, Hero);
ENUM(VideoFrameType, Subtitle = 0, Plot, View, Bgm, Sfx, Tab); // what happens at a frame of a story video
ENUM(BriefModelType, Normal = 1, Brief);

// The transition program that plays a background effect; the first three need none.
inline constexpr auto ShaderBgEffect = lookup<int, const char *>({{3, "crazyParametricFun"},
																  {4, "dreamy"},
																  {5, "ripple"},
																  {6, "burn"},
																  {7, "simpleZoom"},
																  {8, "glitchMemories"},
																  {9, "circleopen"},
																  {10, "directionalwipe"},
																  {11, "filmBurn"}});

inline constexpr int CommonGameGuideGray = 0;
inline constexpr int ExceptionTimeout = 30;

} // namespace game::GuideDef
