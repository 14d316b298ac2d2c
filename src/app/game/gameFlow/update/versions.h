#pragma once

#include <optional>
#include <string>
#include <string_view>

// Versions such as "1.11.001", and the files that hold one: {"version": "1.11.001"}.
namespace game::versions {

inline constexpr const char *unknown = "0.01.001";   // of a file that can't be read
inline constexpr const char *desktop = "999.99.001"; // newer than all: who builds a client updates it himself

// Below 0 when a is older, above 0 when it is newer. Parts count as numbers; nothing when one version has more of them.
std::optional<int> compare(std::string_view a, std::string_view b);

std::optional<std::string> read(const std::string &file);
std::string installedFile(); // came with the program
inline std::string installed()
{
	return read(installedFile()).value_or(unknown);
}

} // namespace game::versions
