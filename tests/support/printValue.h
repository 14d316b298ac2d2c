#pragma once

#include "engine/base/Value.h"

#include <ostream>

namespace engine {

// A failed EXPECT_EQ shows values as people write them. Each test has this with its precompiled header: seen by some alone, it
// would be one function with two meanings.
inline void PrintTo(const Value &value, std::ostream *out)
{
	*out << value.dump();
}

} // namespace engine
