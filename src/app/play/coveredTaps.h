#pragma once

#include <string>
#include <vector>

namespace game {

extern std::vector<std::string> coveredTaps; // what Actor has told of taps that another node took; tests tell it with a failure

} // namespace game
