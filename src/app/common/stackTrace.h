#pragma once

#include <string>

namespace game {

// Who called whom, a line each, for reports. The callers up to skip are left out.
std::string stackTrace(int skip = 0);
std::string throwTrace(); // the same, from where this thread threw its last error

} // namespace game
