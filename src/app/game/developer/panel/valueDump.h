#pragma once

#include "engine/base/Value.h"

#include <string>

namespace game::developer {

// A record as lines for people: keys in their order and under one another, tables up to a depth, and each table once.
std::string dumpString(const Value &value, int depth = 3);

} // namespace game::developer
