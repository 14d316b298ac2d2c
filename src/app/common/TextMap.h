#pragma once

#include <string>
#include <string_view>
#include <unordered_map>

namespace game {

struct TextHash {
	using is_transparent = void;
	size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
};

// By text, found without making a std::string.
template <class T> using TextMap = std::unordered_map<std::string, T, TextHash, std::equal_to<>>;

} // namespace game
