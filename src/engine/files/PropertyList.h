#pragma once

#include "engine/files/Json.h"

namespace engine {

// Reads a property list in its XML form as a record: dictionaries as tables, arrays as lists.
Json::Decoded readPropertyList(std::string_view text);

} // namespace engine
