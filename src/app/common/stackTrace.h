#pragma once

#include <string>

namespace game {

// Who called whom, a line each, for reports. The callers up to skip are left out.
std::string stackTrace(int skip = 0);

} // namespace game
