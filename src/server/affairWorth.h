#pragma once

#include "server/ResourceEnum.h"

#include <cstdint>

namespace server {

// So much of a thing an answer in the throne hall brings: gold, food and merit grow with the lord's level, and by the percent
// that the heroes add who serve there. The server pays by it, and the client shows it before the lord decides.
inline int64_t affairWorth(int type, int64_t count, int64_t level, int64_t share)
{
	bool grows = type == ResourceTypeEnum::GOLD || type == ResourceTypeEnum::FOOD || type == ResourceTypeEnum::FEAT;
	return grows ? count * (10 + level) * (100 + share) / 1000 : count;
}

} // namespace server
