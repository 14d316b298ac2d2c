#pragma once

#include <cstdint>
#include <string>

namespace game::publicResourceRead {

std::string getResourceIcon(int64_t id); // the picture of a countable resource (ids 10001 and up); "" for others

} // namespace game::publicResourceRead
