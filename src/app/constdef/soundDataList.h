#pragma once

#include "engine/base/Value.h"

namespace game {

// Plain sound effects by category and key, which is a number or a name. "": there is none.
std::string gSoundDataList(std::string_view category, const Value &index);
// Categories whose sounds are loaded at the start.
inline constexpr const char *gSoundPreload[] = {"innerbuildsound", "normalcontrol"};

} // namespace game
