#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

// The difference between two states of a file, so that an update needn't bring the file whole.
//
// A patch begins with a line "patch FORMER RESULT SIZE": the digests of the file it fits and of what becomes of it, and the
// latter's length. Then come steps, each a line "FROM LENGTH ADDED" and so many added bytes: first a part of the former file,
// then these.
std::string makePatch(std::string_view former, std::string_view result);

struct Patched {
	std::string text, error;
	explicit operator bool() const { return error.empty(); }
};
// Refuses a file that the patch wasn't made for, and a patch that is damaged or makes more than that of it.
Patched applyPatch(std::string_view former, std::string_view patch, uint64_t largest);

} // namespace engine
