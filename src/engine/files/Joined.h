#pragma once

#include "engine/base/Value.h"

namespace engine {

// What features share is a folder with a JSON file a feature, read as one table.
//
// Each file holds a table. A key that two files have is an error which names both; the first file's
// entry stays. Errors go to the log too.
struct Joined {
	Value value = Value::table();
	std::vector<std::string> errors;
};
Joined joinFolder(std::string_view folder);

} // namespace engine
