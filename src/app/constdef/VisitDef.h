#pragma once

#include "engine/base/Enum.h"

// Visits to the areas of the city.
namespace game::VisitDef {

inline constexpr auto ImgBuild = lookup<int, const char *>({{1, "scene_search_10.png"},
															{2, "scene_search_05.png"},
															{3, "scene_search_06.png"},
															{4, "scene_search_07.png"},
															{5, "scene_search_08.png"},
															{6, "scene_search_09.png"},
															{7, "scene_search_04.png"}});
ENUM(CharacterType, NPC = 1, PARTNER, PRISONER);
ENUM(VisitType, Normal = 1, Assign); // Normal: begun on the main screen of visits
inline constexpr const char *STORAGE_RECORD_ARRAST_RED = "Game:VisitMainView:arrastRed-bool"; // a setting of each player

} // namespace game::VisitDef
