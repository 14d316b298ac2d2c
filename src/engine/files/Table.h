#pragma once

#include "engine/base/Value.h"

namespace engine {

// A table of rows from JSON: the file name.json, or the folder name/ with a file a feature, or both.
//
// Each holds an object of rows by id: {"1001": {"name": 450001}}. Ids that are numbers are read as such.
// A row that two files have is an error, which names both; so is a file that can't be read.
Value readTable(const std::string &name); // throws std::runtime_error

} // namespace engine
