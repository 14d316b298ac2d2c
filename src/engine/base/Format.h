#pragma once

#include "engine/base/Value.h"

namespace engine {

// Fills the places of a text with the arguments in their order: %d %5.2f %02x %s %c, and %% for the sign itself.
//
// Patterns may come from data: what an argument is, is converted to what the place asks, a missing one
// reads as 0 or "", and a place of no known kind stays as it is written.
std::string format(std::string_view pattern, const ValueList &arguments);
inline std::string format(std::string_view pattern, std::initializer_list<Value> arguments)
{
	return engine::format(pattern, ValueList(arguments));
}

} // namespace engine
