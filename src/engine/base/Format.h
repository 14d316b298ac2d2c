#pragma once

#include "engine/base/Value.h"

namespace engine {

// Fills the places of a text with the arguments in their order: %d %5.2f %02x %s %c, and %% for the sign itself.
//
// Patterns may come from data: each argument is converted to the kind that its place asks for, a missing
// argument reads as 0 or "", and a place of an unknown kind stays as it is written.
std::string format(std::string_view pattern, const ValueList &arguments);
inline std::string format(std::string_view pattern, std::initializer_list<Value> arguments)
{
	return engine::format(pattern, ValueList(arguments));
}

} // namespace engine
