#pragma once

#include <cstdint>

namespace server {

// VIP levels make miracles more frequent. Both sides count by this: the pages that tell the odds, and the draws.
inline constexpr int vipMiracles = 5; // percent more for each level
inline int vipChance(int chance, int level)
{
	return static_cast<int>(int64_t(chance) * (100 + vipMiracles * level) / 100);
}

} // namespace server
