#pragma once

#include "engine/base/Value.h"

// Families of partners (partner_clan), by which both sides count. A family's level grows with the closeness of all its members at
// court together.
namespace server {

using engine::Value;

inline int familyLevel(const Value &clan, int64_t closeness)
{
	int level = 0;
	for (const Value &need : clan["levels"].items())
		level += closeness >= need.toWhole();
	return level;
}

} // namespace server
