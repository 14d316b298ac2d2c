#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// The result of functions that change files: true when it is done, else `error` says why not.
struct FileResult {
	std::string error;
	explicit operator bool() const { return error.empty(); }
};

// Finds the game's files and keeps its own.
//
// A relative name is read from the search paths in their order (updates, then HD packages, then what
// came with the game) and written below the writable folder. Absolute paths are taken as they are. A
// relative name that leads out of its folder is refused. Jobs may use it from their threads.
class FileUtils {
public:
	// Registers itself for files(). Without arguments: the person's data folder, and "res" beside or above the program.
	explicit FileUtils(std::string writable = defaultWritablePath(), std::vector<std::string> packaged = {defaultPackagedPath()});
	~FileUtils();
	FileUtils(const FileUtils &) = delete;
	FileUtils &operator=(const FileUtils &) = delete;
	static std::string defaultWritablePath();
	static std::string defaultPackagedPath();

	const std::string &writablePath() const { return writable_; } // ends with a separator
	std::string fullPath(std::string_view name) const;            // "" when no search path has it
	void addSearchPath(std::string folder, bool first = false);
	std::vector<std::string> searchPaths() const;
	void removeEntryFromFileCache(std::string_view name); // after the file has come, changed its place or gone
	void purgeCachedEntries();

	// A file's text, or the error if it can't be read. isThere is false when there is no such file.
	struct Content {
		std::string text, error;
		bool isThere = false;
	};
	Content load(std::string_view name) const;

	// Reading: "" and 0 for what is missing or can't be read.
	bool isFileExist(std::string_view name) const;
	bool isDirectoryExist(std::string_view name) const;
	std::string read(std::string_view name) const;
	std::vector<std::string> readLines(std::string_view name) const; // without their line ends
	int64_t size(std::string_view name) const;
	int64_t modified(std::string_view name) const; // seconds since 1970

	// Writing: beside the file and then renamed, so that a reader never sees half of it. Folders are made as needed.
	FileResult write(std::string_view name, std::string_view content);
	FileResult append(std::string_view name, std::string_view content);
	FileResult copy(std::string_view from, std::string_view to);
	FileResult rename(std::string_view from, std::string_view to);
	FileResult remove(std::string_view name); // a file; what is missing is no error

	// For tests and rehearsals: called before each step that changes a file. A text that it returns is the error of that step.
	std::function<std::string(const std::string &path)> obstacle;

	struct Entry {
		std::string name; // for listAll the path below the folder, with "/"
		bool isFolder = false;
	};
	FileResult makeFolder(std::string_view name);
	std::vector<Entry> list(std::string_view folder) const; // by name, of all search paths together
	std::vector<Entry> listAll(std::string_view folder) const;
	FileResult removeFolder(std::string_view name); // with all in it; links are removed, not what they lead to

	// A name from a server, player, list or archive: no root, no drive, no "..", nothing empty.
	static bool isSafeName(std::string_view name);

private:
	std::string toWrite(std::string_view name) const; // "" when refused
	std::string toRead(std::string_view name) const;
	std::vector<std::string> foldersOf(std::string_view name) const;
	FileResult mayChange(const std::string &path) const;

	std::string writable_;
	mutable std::mutex mutex_;
	std::vector<std::string> searchPaths_;
	mutable std::map<std::string, std::string, std::less<>> found_;
	FileUtils *former_;
};

FileUtils &files();
bool hasFiles();

} // namespace engine
