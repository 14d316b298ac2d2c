#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

// Files and folders as tools and flows name them; engine/files/FileUtils.h has the rest.
namespace game {

bool exists(std::string_view path);
// With the folders above it. Of a path that ends in a file's name only these. False when it is there already.
bool mkdir(std::string_view path);
bool rmdir(std::string_view path); // with all in it, printing what goes; true whatever happens

// Parts of a name, without folders where it has none: "res/ui/main.csb" is "res/ui/" + "main" + "." + "csb".
inline std::string ZadaDGetFileName(const std::filesystem::path &path)
{
	return path.filename().string();
}
inline std::string ZadaDDirname(const std::filesystem::path &path)
{
	return path.has_parent_path() ? (path.parent_path() / "").string() : "";
}
inline std::string ZadaDStripExtension(std::filesystem::path path)
{
	return path.replace_extension().string();
}
inline std::string ZadaDGetFileExtension(const std::filesystem::path &path)
{
	return path.has_extension() ? path.extension().string().substr(1) : "";
}

namespace util {

bool remove(std::string_view path);          // a file, or a folder with all in it; what is missing is no error
std::string fullPath(std::string_view name); // where it is read from; "" when it is nowhere
void addSearchPaths(const std::vector<std::string> &paths);

bool copyfile(std::string_view src, std::string_view dest, bool overwrite = true); // throws without a source
// Paths of what stands in a folder, without hidden things. With recursion the files below instead of the folders;
// with a pattern those in which it is found, at most `count`.
std::vector<std::string> dir(std::string_view root, bool recursion = false, std::string_view match = {}, size_t count = SIZE_MAX);

} // namespace util
} // namespace game
