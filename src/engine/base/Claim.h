#pragma once

#include <source_location>
#include <string>
#include <string_view>

namespace engine {

using Place = std::source_location;

// Keeps a key that many files choose for themselves from being taken twice: the number of a red dot, the name of an effect.
// Whatever enters itself before main() claims its key first. A second claim ends the program at its start, and names the
// kind, the key and both places. A class that enters itself passes on where it stands:
//
//	Hint(int type, ..., Place place = Place::current()) { claim("red dot", type, place); ... }
void claim(std::string_view kind, std::string_view key, Place place);
void claim(std::string_view kind, int key, Place place);

} // namespace engine
