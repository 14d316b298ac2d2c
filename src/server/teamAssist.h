#pragma once

#include <cstdint>
#include <string>

namespace server {

// Requests for help with a team, entries of the world, in the order of who asks and how often he has, which their assistID tells:
// "1000003_12".
inline constexpr const char *assistRequests = "assistRequests";
int64_t assistNumber(const std::string &assistID);

} // namespace server
