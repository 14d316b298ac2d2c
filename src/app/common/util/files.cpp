/*
 * Makes, removes, copies and lists files and folders on top of the engine's file access, with
 * messages to the log. The two outer folder functions are lenient: mkdir accepts a file's path,
 * and rmdir goes on entry by entry through util::remove when the folder can't be removed in one
 * go. Listing collects into a single vector that the recursion shares.
 */
#include "app/common/util/files.h"

#include "app/common/util/Log.h"
#include "engine/base/Log.h"
#include "engine/base/Pattern.h"
#include "engine/files/FileUtils.h"

namespace game {

bool exists(std::string_view path)
{
	return files().isFileExist(path) || files().isDirectoryExist(path);
}

// Drops slashes at the end, then the last part of the path if it has a dot: "res/ui/main.csb"
// makes "res/ui". A folder name with a dot, as in "res/v1.2", is taken for a file's name too. If
// nothing is left, as for "main.csb", the result is false.
bool mkdir(std::string_view path)
{
	std::string folder(path);
	while (folder.size() > 1 && folder.back() == '/')
		folder.pop_back();
	// The search starts at the last slash, so that dots in the folders above don't count.
	if (size_t slash = folder.rfind('/'); folder.find('.', slash == folder.npos ? 0 : slash) != folder.npos)
		folder.resize(slash == folder.npos ? 0 : slash);
	return !folder.empty() && !files().isDirectoryExist(folder) && files().makeFolder(folder);
}

bool rmdir(std::string_view path)
{
	log("os.rmdir:" + std::string(path));
	// Listed before the removal, since both the log and the second attempt below need the names.
	auto entries = files().listAll(path);
	for (auto &entry : entries)
		log("========remove====" + entry.name);
	auto result = files().removeFolder(path);
	if (!result)
		log(result.error);
	if (!result && !result.error.starts_with("refused")) // it ends at the first that can't be removed; all others go, too
		for (auto entry = entries.rbegin(); entry != entries.rend(); ++entry) // what is in a folder stands behind it
			util::remove(std::string(path) + "/" + entry->name);
	return true;
}

namespace util {

bool remove(std::string_view path)
{
	return bool(files().isDirectoryExist(path) ? files().removeFolder(path) : files().remove(path));
}

std::string fullPath(std::string_view name)
{
	return files().fullPath(name);
}

void addSearchPaths(const std::vector<std::string> &paths)
{
	for (const std::string &path : paths)
		files().addSearchPath(path);
}

// An existing destination is logged even when it is going to be overwritten.
bool copyfile(std::string_view src, std::string_view dest, bool overwrite)
{
	Log::a(files().isFileExist(src), "[fw.util]", "copyFile() src file %s is not exist.", {src});
	if (files().isFileExist(dest)) {
		Log::w("[fw.util]", "copyFile() dest file %s is exist.", {dest});
		if (!overwrite)
			return false;
	}
	return bool(files().copy(src, dest));
}

// A hidden folder is skipped with all that is in it. The pattern is looked for in the whole path,
// root included, not just in the name. As paths is shared by the nested calls, count limits the
// total.
static void addPaths(std::string_view root, bool recursion, std::string_view match, size_t count, std::vector<std::string> &paths)
{
	for (auto &entry : files().list(root)) {
		if (entry.name[0] == '.')
			continue;
		std::string path = std::string(root) + (root.ends_with('/') ? "" : "/") + entry.name;
		if (recursion && entry.isFolder)
			addPaths(path, recursion, match, count, paths);
		else if (paths.size() < count && (match.empty() || findPattern(path, match)))
			paths.push_back(path);
	}
}

std::vector<std::string> dir(std::string_view root, bool recursion, std::string_view match, size_t count)
{
	std::vector<std::string> paths;
	addPaths(root, recursion, match, count, paths);
	return paths;
}

} // namespace util
} // namespace game
