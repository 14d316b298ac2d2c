#pragma once

#include "engine/base/Value.h"

namespace battle {

// What is wrong with the rows of heroes, enemies and stages, a line each: skills, passive skills, names, faces, enemies and
// fields that nobody has. BattleConfig::problems() looks at what the skills themselves name. tables: those of readBattleTables.
// avatars and texts: what the client shows, "tables/client/avatar" and "texts/en".
std::vector<std::string> unitProblems(const engine::Value &tables, const engine::Value &avatars, const engine::Value &texts);
std::vector<std::string> unitProblems(const engine::Value &tables); // reads these two

} // namespace battle
