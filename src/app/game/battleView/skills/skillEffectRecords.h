#pragma once

#include "engine/base/Value.h"

#include <string>
#include <vector>

// How effects look, by effect resource id: the rows of the table skill_show. docs/battle.md tells what they hold.
//
// "{element}" in a row's id stands for all five. In its texts it is the word of the id that was asked for, or that of the
// caster's element when the id has none.
namespace game::skillEffectRecords {

Value of(const std::string &efxResID, int element = 1); // nothing for an unknown one. CommonDef::AttributeType
std::vector<std::string> ids();                         // all, each with its element
std::vector<std::string> problems();                    // what is wrong in the rows, a line each

} // namespace game::skillEffectRecords
