#pragma once

#include <optional>
#include <string_view>

namespace engine {

// How well a text holds the letters of a pattern in their order, whatever their case; nothing when it
// does not. Higher is better: letters in one piece, and at the beginnings of words.
std::optional<int> fuzzyMatch(std::string_view pattern, std::string_view text);

} // namespace engine
