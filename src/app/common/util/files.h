#pragma once

#include <string>
#include <string_view>
#include <vector>

// Files and folders as tools and flows name them; engine/files/FileUtils.h has the rest.
namespace game {

bool exists(std::string_view path);
// With the folders above it. Of a path that ends in a file's name only these. False when it is there already.
bool mkdir(std::string_view path);
bool rmdir(std::string_view path); // with all in it, printing what goes; true whatever happens

namespace util {

bool copyfile(std::string_view src, std::string_view dest, bool overwrite = true); // throws without a source
// Paths of what stands in a folder, without hidden things. With recursion the files below instead of the folders;
// with a pattern those in which it is found, at most `count`.
std::vector<std::string> dir(std::string_view root, bool recursion = false, std::string_view match = {}, size_t count = SIZE_MAX);

} // namespace util
} // namespace game
