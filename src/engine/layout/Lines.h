#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// A word of a line: name, "a name with blanks", key=value, key="a value with blanks".
struct Word {
	std::string text, value;
	bool quoted = false, hasValue = false;
	bool plain() const { return !quoted && !hasValue; }
};

// A line of indented text with the deeper lines under it.
struct Line {
	int number = 0;
	std::vector<Word> words;
	std::vector<Line> deeper;
};

using LineReport = std::function<void(int line, const std::string &problem)>;

// Reads indented text, as layouts and styles are written. Blank lines are passed over, and a word that
// is a lone "#" starts a comment. Tabs count as four blanks.
std::vector<Line> readLines(std::string_view text, const LineReport &report);

bool fitsPattern(std::string_view name, std::string_view pattern); // "*" stands for anything, also nothing

} // namespace engine
