#pragma once

#include "engine/base/Value.h"

#include <string>
#include <vector>

namespace game {

// Plain sound effects by category and key, which is a number or a name. "": there is none.
std::string gSoundDataList(std::string_view category, const Value &index);
// Categories whose sounds are made at the start, so that they are heard without delay.
inline constexpr const char *gSoundPreload[] = {"innerbuildsound", "normalcontrol", "othersound"};
std::vector<std::string> gSoundsOf(std::string_view category); // all of it

} // namespace game
