#pragma once

#include <array>
#include <string>

namespace engine {

// Names and other short texts as people type them: keyboards put blanks behind a word, and capitals come and go. Signs that
// nobody sees count for nothing, but stay where they are, as some letters and small pictures need them.

std::string withoutBlanks(const std::string &typed); // at its ends, those of all scripts; "": nothing else can be seen
bool isSameName(const std::string &one, const std::string &other);
std::array<std::string, 2> nameKeys(const std::string &name);     // names that share one of them are the same
bool isWithin(const std::string &typed, const std::string &name); // as a search takes it

} // namespace engine
