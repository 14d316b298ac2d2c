#pragma once

#include <cstdint>

namespace server {

// In crystals, for who has changed it so often. Client and server count it alike.
constexpr int64_t priceOfName(int64_t changes)
{
	return changes ? 200 : 0;
}

} // namespace server
