#pragma once

#include "engine/files/FileUtils.h"

namespace engine {

// What FileUtils writes outlives the program, but a machine that loses its power may forget the last seconds, or keep an empty
// file. These wait until the disk has it, which takes some hundredths of a second: for threads beside the game's.
//
// Paths are taken as they are.
FileResult syncToDisk(const std::string &path);                            // a file, or a folder: the names in it
FileResult writeToDisk(const std::string &path, std::string_view content); // whole or not at all; syncToDisk(folder) follows

} // namespace engine
