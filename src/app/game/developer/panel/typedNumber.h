#pragma once

#include <algorithm>
#include <charconv>
#include <cstdint>
#include <optional>
#include <string_view>

namespace game::developer {

inline std::string_view withoutBlanks(std::string_view typed) // around it
{
	typed.remove_prefix(std::min(typed.find_first_not_of(' '), typed.size()));
	return typed.substr(0, typed.find_last_not_of(' ') + 1);
}

// What was typed, if all of it but blanks around it is one whole number.
template <class T> std::optional<T> numberIn(std::string_view typed)
{
	typed = withoutBlanks(typed);
	T number = 0;
	const char *end = typed.data() + typed.size();
	auto read = std::from_chars(typed.data(), end, number);
	return read.ec == std::errc() && read.ptr == end ? std::optional<T>(number) : std::nullopt;
}

} // namespace game::developer
