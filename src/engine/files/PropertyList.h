#pragma once

#include "engine/files/TableText.h"

namespace engine {

// Reads a property list in its XML form as a record: dictionaries as tables, arrays as lists.
TableText::Read readPropertyList(std::string_view text);

} // namespace engine
