#pragma once

#include "app/constdef/FunctionDef.h"

#include <string>

// Chapters of the campaign and its two worlds.
namespace game::ChapterDef {

ENUM(ChapterType, MAIN = 1, ACTIVITY, BATTLE_ACTIVITY, ADVENTURE_CHAPTER, CT_NOVICE_TRAINING, NOVICE_CHAPTER);
ENUM(InstructionType, NORMAL = 1, HERO, HOLIDAY);
ENUM(WorldType, s1 = 1, s2);
ENUM(ChapterState, STATE_INCHAPTER = 1, STATE_INSECTION, STATE_TRANSIT);

struct Map {
	bool bossEnterance = false, bossBtn = false; // whether the map shows them
};
inline constexpr auto MapConfig = lookup<int, Map>({{WorldType::s1, {true, true}}, {WorldType::s2, {}}});
inline constexpr auto MapToFunctionID = lookup<int, int>({{WorldType::s2, FunctionDef::FunctionID::MapS2}}); // unlocks it
inline constexpr auto MapTitle = lookup<int, int>({{WorldType::s1, 450121}, {WorldType::s2, 450122}});

// A world's pictures. All but the thumbnail are folders, which end in "/".
std::string getThumbnailPath(int world);
std::string getDecidePath(int world);
std::string getTiledPath(int world);
std::string getShadePath(int world);
std::string getBrightPath(int world);

// A world's custom tables, for gConfig: where its chapters and its tiles lie.
std::string getMapPex(int world);
std::string getTiledPex(int world);

} // namespace game::ChapterDef
