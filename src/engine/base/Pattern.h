#pragma once

#include <optional>
#include <string_view>

namespace engine {

// Text patterns as data and tools write them: a character stands for itself, "." for any, %a letters, %d digits,
// %l %u lower and upper case, %s blanks, %w letters and digits, %p punctuation, %x hexadecimal digits, a capital for
// all but these, % before any sign for the sign; [set], [^set]; after one of them * + - ? repeat it; ^ and $ the ends.
struct Match {
	size_t begin = 0, end = 0; // [begin, end), from 0
};
std::optional<Match> findPattern(std::string_view text, std::string_view pattern, size_t from = 0);

} // namespace engine
