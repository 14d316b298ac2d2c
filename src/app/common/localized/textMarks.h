#pragma once

#include "engine/base/Value.h"

#include <optional>

namespace game {

// What the mark %{...} in a text stands for: "num" for the argument of that name, "num|day|days" for the word that fits it: the
// first for exactly 1, else the second. None: the argument wasn't given.
//
// Numbers get the language's marks (1,234.5): what is no amount, such as an id or a year, is given as a text.
std::optional<std::string> fillMark(std::string_view mark, const Value &arguments);

} // namespace game
