#pragma once

#include <charconv>
#include <cstdint>
#include <optional>
#include <string_view>

namespace game::developer {

// What was typed, if all of it is one whole number.
template <class T> std::optional<T> numberIn(std::string_view typed)
{
	T number = 0;
	const char *end = typed.data() + typed.size();
	auto read = std::from_chars(typed.data(), end, number);
	return read.ec == std::errc() && read.ptr == end ? std::optional<T>(number) : std::nullopt;
}

} // namespace game::developer
