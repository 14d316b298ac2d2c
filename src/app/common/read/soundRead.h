#pragma once

#include "engine/base/Value.h"

#include <optional>
#include <string>
#include <vector>

// Which sounds there are: the rows of "sound_config", a cue sheet each.
namespace game::soundRead {

std::string getCueFileName(std::string_view cue);        // its sheet; "" for a cue that stands in none
std::optional<int> getSheetType(std::string_view sheet); // SoundDef::MusicType
Value getSheetConfig(std::string_view sheet);            // {name, musicType, isExistAwb, cueList = [{name, selector, labels}]}
std::string getSelectorCueName(std::string_view sheet, std::string_view selector); // the cue that it changes
std::vector<std::string> getSheetsOf(std::string_view group);                      // "common", "city", "battle", "language"
const Value &getAll();

} // namespace game::soundRead
