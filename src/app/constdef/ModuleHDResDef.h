/*
 * Fixed lists of resource names, one for each feature, so that a feature's whole set can be walked
 * in one loop. The names are plain text and must match the resources exactly.
 */
#pragma once

#include "engine/base/Enum.h"

// HD resources that a feature loads before it opens.
namespace game::ModuleHDResDef {

// Six backgrounds, each as a pair: a scene and the ground with the same number, such as
// scene_battle_40068 and ground_battle_40068. Add or remove both together.
inline constexpr const char *AllianceBossBG[] = {"scene_battle_40068",  "ground_battle_40068", "scene_battle_40066",
												 "ground_battle_40066", "scene_battle_40063",  "ground_battle_40063",
												 "scene_battle_40074",  "ground_battle_40074", "scene_battle_40073",
												 "ground_battle_40073", "scene_battle_40072",  "ground_battle_40072"};
// Each of the five elements has one effect marked 4, four marked 5 and a light; bgStar and thrust
// belong to no element.
inline constexpr const char *Recruit[] = {
	"vfx_ui_recruit_4darkBgSpark",    "vfx_ui_recruit_4fireBgSpark",    "vfx_ui_recruit_4holyBgSpark",
	"vfx_ui_recruit_4iceBgSpark",     "vfx_ui_recruit_4natureBgSpark",  "vfx_ui_recruit_5darkBg",
	"vfx_ui_recruit_5darkBgSpark",    "vfx_ui_recruit_5darkFgLighting", "vfx_ui_recruit_5darkFgSpark",
	"vfx_ui_recruit_5fireBg",         "vfx_ui_recruit_5fireBgSpark",    "vfx_ui_recruit_5fireFgLighting",
	"vfx_ui_recruit_5fireFgSpark",    "vfx_ui_recruit_5holyBg",         "vfx_ui_recruit_5holyBgSpark",
	"vfx_ui_recruit_5holyFgLighting", "vfx_ui_recruit_5holyFgSpark",    "vfx_ui_recruit_5iceBg",
	"vfx_ui_recruit_5iceBgSpark",     "vfx_ui_recruit_5iceFgLighting",  "vfx_ui_recruit_5iceFgSpark",
	"vfx_ui_recruit_5natureBg",       "vfx_ui_recruit_5natureBgSpark",  "vfx_ui_recruit_5natureFgLighting",
	"vfx_ui_recruit_5natureFgSpark",  "vfx_ui_recruit_bgStar",          "vfx_ui_recruit_darkLight",
	"vfx_ui_recruit_fireLight",       "vfx_ui_recruit_holyLight",       "vfx_ui_recruit_iceLight",
	"vfx_ui_recruit_natureLight",     "vfx_ui_recruit_thrust"};

} // namespace game::ModuleHDResDef
